/*
 * Shows the addresses a club has under its short name and lets managers set, change or remove that
 * name. The card lists the stored addresses and gives managers SubdomainForm, which cleans each
 * keystroke, validates the name, asks before a working address is given up and then calls
 * saveSubdomain. The outcome of that call is turned into the closing message. Saving reloads the
 * user's club data, so the stored name is expected to come back through the club prop.
 */
import { Input, Text, TextInput } from '@mantine/core'
import { Check } from 'lucide-react'
import { useState } from 'react'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { USER_CLUB_KEY } from '@/core/session/club-role.ts'
import { useIsClubManager } from '@/core/session/own-clubs.ts'
import { PLATFORM_DOMAIN, PORTAL_DOMAIN } from '@/core/site/settings.ts'
import { getClubAddresses } from '@/core/site/site-mode.ts'
import { cleanSubdomain, ONLY_LATIN, validateSubdomain } from '@/core/site/subdomain.ts'
import { CopyField } from '@/ui/copying/CopyField.tsx'
import { confirm } from '@/ui/dialogs/confirm.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { type Outcome, saveSubdomain } from './actions.ts'
import classes from './addresses.module.css'

/**
 * Removal must be tested first: saveSubdomain answers ready for a removed name too, and the later
 * lines would announce an address with no name in it.
 */
function tellOutcome(outcome: Outcome, subdomain: string) {
  if (!subdomain) return 'Поддомен удалён'
  if (outcome === 'by hand') return 'Поддомен сохранён, но SSL может потребовать ручной настройки'
  const saved = `Поддомен ${subdomain}.${PORTAL_DOMAIN} сохранён`
  // The outcome unknown means that the call for the addresses failed after the name was stored, so
  // only the saving is reported and nothing is promised about SSL.
  return outcome === 'ready' ? `${saved}, SSL настраивается автоматически` : saved
}

/** Both, as people read them out. */
const bareAddresses = (subdomain: string) =>
  getClubAddresses(subdomain, location).map((address) => address.replace(/^https?:\/\//, ''))

/**
 * Needs a non-empty earlier name, which the form ensures by asking only when one is stored. An
 * empty next name means removal and changes the title and the button.
 */
const leaveQuestion = (before: string, next: string) => ({
  title: next ? 'Изменить адрес клуба?' : 'Удалить адрес клуба?',
  text: `${bareAddresses(before).join(' и ')} больше не откроется: розданные ссылки и напечатанные QR-коды перестанут работать. Ещё месяц адрес можно вернуть: другому клубу он не достанется.`,
  action: next ? 'Изменить' : 'Удалить',
  danger: true,
})

/**
 * Stands under the first address only. The card reverses the list from getClubAddresses, so its
 * last entry comes first and takes the first label; a lone address gets that label too.
 */
export const MOBILE_SITE_USE = 'Эту ссылку игроки используют для входа через браузер и установки PWA'

/** A machine that serves all sites has one address for a club. */
const ADDRESS_LABELS = ['Ссылка на мобильный сайт', 'Агрегатор']

interface SubdomainCardProps {
  club: { id: string; subdomain: string | null }
  title?: string
  caption?: string
}

/** The short name under which the club's site and its page on the portal are found. */
export function ClubSubdomainCard({ club, title = 'Персональный адрес клуба', caption }: SubdomainCardProps) {
  const stored = club.subdomain ?? ''
  const mayChange = useIsClubManager(club.id)
  // Whoever may not change the name and finds none stored gets false here, so he isn't invited to
  // set one.
  const ownCaption = stored
    ? 'Оба адреса ведут на страницу вашего клуба — делитесь любым с игроками'
    : mayChange && 'Задайте короткий адрес для вашего клуба (латиница, цифры, дефис)'
  return (
    <Card title={title} caption={caption ?? ownCaption}>
      {stored &&
        getClubAddresses(stored, location)
          .toReversed()
          .map((address, index) => (
            <CopyField
              key={address}
              label={ADDRESS_LABELS[index]}
              description={index ? undefined : MOBILE_SITE_USE}
              value={address}
              done="Ссылка скопирована"
            />
          ))}
      {mayChange ? (
        <SubdomainForm clubId={club.id} stored={stored} />
      ) : (
        <Text c="dimmed">Адрес клуба меняют владелец и администраторы.</Text>
      )}
    </Card>
  )
}

/**
 * Here stored is the name before the change: it decides whether to ask, and tells saveSubdomain
 * which addresses to take away.
 */
function SubdomainForm({ clubId, stored }: { clubId: string; stored: string }) {
  const form = useSubmitForm({
    stored: { subdomain: stored },
    validate: { subdomain: validateSubdomain },
    // What hangs in the hall and stands in people's phones names the address that goes.
    ask: (_, { subdomain }) => !stored || subdomain === stored || confirm(leaveQuestion(stored, subdomain)),
    // Saving an unchanged name, which isBlocked doesn't hold back once one is stored, skips the
    // deletion and asks for the addresses again. That gives another try after SSL has failed.
    submit: (_, { subdomain }) => saveSubdomain(clubId, stored, subdomain),
    reloads: [USER_CLUB_KEY],
    done: (outcome, { subdomain }) => tellOutcome(outcome, subdomain),
    failed: 'Ошибка при сохранении поддомена',
  })
  const { subdomain } = form.values
  const field = form.field('subdomain')
  // Remembers whether the last input lost characters in cleaning, which the cleaned value alone
  // can't tell.
  const [isDropped, setDropped] = useState(false)
  return (
    <SubmitForm form={form} action="Сохранить поддомен" isBlocked={!form.isChanged && !stored}>
      <TextInput
        label="Адрес поддомена"
        placeholder="myclub"
        autoCapitalize="none"
        autoComplete="off"
        spellCheck={false}
        rightSection={
          <span className={classes.domain}>
            .{PLATFORM_DOMAIN}
            {subdomain && (
              <Input.ClearButton aria-label="Очистить адрес" onClick={() => form.set({ subdomain: '' })} />
            )}
          </span>
        }
        rightSectionWidth="auto"
        rightSectionPointerEvents="auto"
        {...field}
        // Or the field would seem dead to whoever types Russian letters.
        error={!subdomain && isDropped ? ONLY_LATIN : field.error}
        onChange={({ currentTarget: { value } }) => {
          // The form only ever holds the cleaned text, so validation, the preview and the saved
          // name all see the same value.
          const subdomain = cleanSubdomain(value)
          // If four typed letters are all removed, 0 is less than 4 and the hint about Latin
          // letters appears. Emptying the field by hand compares 0 with 0 and shows no such hint.
          setDropped(subdomain.length < value.length)
          form.set({ subdomain })
        }}
      />
      {subdomain && !validateSubdomain(subdomain) && !form.refusal && (
        <ul className={classes.addresses} aria-label="Адреса клуба">
          {bareAddresses(subdomain).map((address) => (
            <li key={address}>
              <Check size={16} aria-hidden />
              {address}
            </li>
          ))}
        </ul>
      )}
    </SubmitForm>
  )
}
