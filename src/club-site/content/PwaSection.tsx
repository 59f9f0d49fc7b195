/*
 * Shows the club's addresses and the form for how its installable app looks and introduces itself.
 * Saved values are read from the rows of type 'pwa' in `store`, with texts made from the club
 * standing in where nothing is saved. Inputs, icon upload and preview all work on the same form
 * values, so the preview follows edits before they are saved. Submitting turns the changes into
 * text rows of that same type and reloads the club's content.
 */
import { ColorSwatch, Group, Input, Stack, Switch, Text } from '@mantine/core'
import { Smartphone } from 'lucide-react'
import { getClubPageAddress } from '@/club/club-address.ts'
import { clubContentKey, saveClubContent } from '@/club/content.ts'
import { PictureField } from '@/core/files/PictureField.tsx'
import { CountedInput } from '@/core/forms/CountedInput.tsx'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { CopyField } from '@/ui/copying/CopyField.tsx'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { StorageImage } from '@/ui/pictures/StorageImage.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { HOUSE_COLOUR } from '@/ui/theme/colour.ts'
import { ClubCustomDomainCard } from '../addresses/ClubCustomDomainCard.tsx'
import { ClubSubdomainCard, MOBILE_SITE_USE } from '../addresses/ClubSubdomainCard.tsx'
import { LOGO_SIZE } from './ClubLogoField.tsx'
import classes from './PwaSection.module.css'
import type { ContentSectionProps } from './sections.ts'

/** Where players find the club's app, and how it looks on their home screens. */
export default function ClubPwaSettings({ club, store }: ContentSectionProps) {
  // Gives undefined where no row has this key, which lets each field below choose its own
  // fallback. Values are stored as text, so even the switch comes back as a string.
  const stored = (key: string) =>
    store.getByType('pwa').find(({ content_key }) => content_key === key)?.content_value
  // The short name is cut to 12 characters because its input below is counted against 12: «Полночь
  // на Неве» starts as «Полночь на Н». Change both numbers together.
  const defaults = {
    pwa_name: club.name,
    pwa_short_name: club.name.slice(0, 12),
    pwa_description: 'Покерный клуб',
  }
  // With `||`, a name or description stored as empty text falls back to its default, while `??`
  // lets an icon stored as empty stay empty. The banner is on unless the stored text is exactly
  // 'false', so a club that has never saved this setting sees the switch turned on.
  const form = useSubmitForm({
    defaults,
    stored: {
      pwa_name: stored('pwa_name') || defaults.pwa_name,
      pwa_short_name: stored('pwa_short_name') || defaults.pwa_short_name,
      pwa_description: stored('pwa_description') || defaults.pwa_description,
      pwa_icon_url: stored('pwa_icon_url') ?? '',
      pwa_show_banner: stored('pwa_show_banner') !== 'false',
    },
    // Each changed field becomes a row of its own, keyed by the field's name, so the names in
    // `stored` above are also the stored keys. `String` turns the switch into 'true' or 'false',
    // and 'false' is the very text that the reading side compares with.
    submit: (changes) =>
      saveClubContent(
        club.id,
        Object.entries(changes).map(([key, value]) => ({
          content_type: 'pwa',
          content_key: key,
          content_value: String(value),
          title: key,
        })),
      ),
    reloads: [clubContentKey(club.id)],
    done: 'Настройки PWA сохранены',
    failed: 'Ошибка сохранения',
  })
  // Taken from the form and not from `store`, so a new icon or name is previewed at once. Without
  // an icon the club's logo is tried, then the phone symbol; an emptied name is shown as «Club».
  const { pwa_icon_url: icon, pwa_short_name: shortName } = form.values
  // Not a field of this form: the colour belongs to the club and is only displayed here, in the
  // tile and in the swatch.
  const colour = club.primary_color || HOUSE_COLOUR
  // The link to copy is offered only while the club has no subdomain; the two address cards are
  // there in either case.
  return (
    <Stack gap="lg">
      {!club.subdomain && (
        <CopyField
          label="Ссылка на мобильный сайт"
          description={MOBILE_SITE_USE}
          value={getClubPageAddress(club, location)}
          done="Ссылка скопирована"
        />
      )}
      <ClubSubdomainCard club={club} />
      <ClubCustomDomainCard club={club} />
      <Card title="Приложение клуба">
        <SubmitForm
          form={form}
          action="Сохранить настройки PWA"
          busyAction="Сохранение..."
          isBlocked={!form.isChanged}
        >
          <FieldRow least="14rem">
            <CountedInput
              label="Название приложения"
              hint="Отображается при установке"
              placeholder="Poker Club"
              {...form.counted('pwa_name', 45)}
            />
            <CountedInput
              label="Короткое имя"
              hint="Под иконкой на экране"
              placeholder="Club"
              {...form.counted('pwa_short_name', 12)}
            />
          </FieldRow>
          <CountedInput
            label="Описание"
            placeholder="Покерный клуб — турниры, рейтинги, статистика"
            rows={3}
            {...form.counted('pwa_description', 160)}
          />
          <FieldRow least="14rem">
            <PictureField
              label="Иконка PWA (отдельно от логотипа)"
              hint="Рекомендуемый размер: 512×512 PNG. Используется как иконка приложения на домашнем экране."
              ratio="1"
              done="Иконка загружена (сохраните настройки)"
              place={{ bucket: 'club-pwa-icons', folder: club.id, prefix: 'icon', square: LOGO_SIZE }}
              {...form.field('pwa_icon_url')}
            />
            <Stack gap="md">
              <Input.Label labelElement="div">Превью иконки</Input.Label>
              <div className={classes.preview}>
                <span className={classes.tile} style={{ background: colour }}>
                  <StorageImage
                    src={icon || club.logo_url || undefined}
                    alt=""
                    data-logo={!icon || undefined}
                    fallback={<Smartphone size={32} aria-hidden />}
                  />
                </span>
                <Text fw={700}>{shortName || 'Club'}</Text>
                <Text size="sm" c="dimmed">
                  Так будет выглядеть на домашнем экране
                </Text>
              </div>
              <Group gap="sm" wrap="nowrap">
                <ColorSwatch color={colour} size={24} />
                <Text size="sm" c="dimmed">
                  Цвет темы {colour} — берётся из настроек брендинга (Telegram → Брендинг)
                </Text>
              </Group>
            </Stack>
          </FieldRow>
          <Switch
            label="Баннер установки"
            description="Показывать предложение «Установить на экран» при входе"
            {...form.field('pwa_show_banner')}
          />
        </SubmitForm>
      </Card>
    </Stack>
  )
}
