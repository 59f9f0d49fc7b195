/*
 * Edits the address of the club's mini app and offers to set it up through the bot. Copying,
 * activating and previewing use the address in the field, whether it is saved or not. Saving the
 * form and activating are separate actions.
 */
import { ActionIcon, Button, Group, List, Text, TextInput } from '@mantine/core'
import { Copy, RotateCcw, Zap } from 'lucide-react'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { copyText } from '@/ui/copying/clipboard.ts'
import { ActivationNotice } from './ActivationNotice.tsx'
import { OpenMiniApp } from './OpenMiniApp.tsx'
import { type Club, type MiniAppActivation, ownMiniApp, type TelegramForms } from './use-telegram-settings.ts'

interface MiniAppStepProps {
  club: Club
  /**
   * Activation goes through the bot, so its button stays disabled without one; the address can
   * still be edited, saved and copied.
   */
  hasBot: boolean
  form: TelegramForms['miniapp']
  /**
   * Owned by the parent, which also gives it to the dashboard, so an attempt begun in one view
   * shows its result in the other.
   */
  activation: MiniAppActivation
}

export function MiniAppStep({ club, hasBot, form, activation }: MiniAppStepProps) {
  // Trimmed once for the buttons below, so an address of spaces counts as empty and disables
  // copying and activation. The reset button puts the club's own address into the field without
  // saving it. Mantine's buttons default to type="button", so those inside the form don't submit
  // it.
  const address = form.values.mini_app_url.trim()
  return (
    <SubmitForm form={form} action="Сохранить" isBlocked={!form.isChanged}>
      <Group gap="sm" align="end" wrap="nowrap">
        <TextInput
          flex={1}
          label="URL Mini App"
          description="URL автоматически включает ID вашего клуба"
          styles={{ input: { fontFamily: 'monospace' } }}
          {...form.field('mini_app_url', 500)}
        />
        <ActionIcon
          variant="default"
          size="input-sm"
          aria-label="Вернуть адрес клуба"
          onClick={() => form.set({ mini_app_url: ownMiniApp(club.id) })}
        >
          <RotateCcw size={18} />
        </ActionIcon>
        <ActionIcon
          variant="default"
          size="input-sm"
          aria-label="Скопировать"
          disabled={!address}
          onClick={() => copyText(address, 'URL скопирован')}
        >
          <Copy size={18} />
        </ActionIcon>
      </Group>
      <div>
        <Text fw={600}>Два способа подключения:</Text>
        <List>
          <List.Item>
            <strong>A</strong> Нажмите «Автонастройка» ниже (через API бота)
          </List.Item>
          <List.Item>
            <strong>B</strong> Вручную: @BotFather → /mybots → Bot Settings → Menu Button → вставьте URL
          </List.Item>
        </List>
      </div>
      <Group gap="sm">
        <Button
          variant="light"
          leftSection={<Zap size={18} aria-hidden />}
          disabled={!hasBot || !address}
          loading={activation.isActivating}
          onClick={() => activation.activate(address)}
        >
          Автонастройка
        </Button>
        <OpenMiniApp address={address} />
      </Group>
      {!hasBot && <Text c="dimmed">Для автонастройки сначала сохраните токен бота.</Text>}
      <ActivationNotice activation={activation} />
    </SubmitForm>
  )
}
