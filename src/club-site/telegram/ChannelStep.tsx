/*
 * Edits where the club's bot posts and which posts it makes by itself.
 */
import { Switch, Text, TextInput } from '@mantine/core'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import type { TelegramForms } from './use-telegram-settings.ts'

/**
 * The channel and both switches belong to one form, so flipping a switch takes effect with the
 * save button and not at once. The channel is one text field because it accepts a name with @ as
 * well as a numeric ID.
 */
export const ChannelStep = ({ form }: { form: TelegramForms['channel'] }) => (
  <SubmitForm form={form} action="Сохранить" isBlocked={!form.isChanged}>
    <Text>
      Добавьте бота <strong>администратором</strong> канала, чтобы он мог публиковать регистрации и результаты
      турниров.
    </Text>
    <TextInput
      label="ID канала / чата"
      placeholder="@yourchannel или -1001234567890"
      {...form.field('channel', 100)}
    />
    <Switch
      label="Авто-регистрации"
      description="При старте турнира"
      {...form.field('auto_post_registrations')}
    />
    <Switch
      label="Авто-результаты"
      description="При завершении турнира"
      {...form.field('auto_post_results')}
    />
  </SubmitForm>
)
