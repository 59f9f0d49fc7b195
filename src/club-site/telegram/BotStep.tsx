/*
 * Walks a club through making its bot and then takes the bot's token. The instructions are open to
 * whoever sees the step, while the token field depends on the viewer's role. The parent owns the
 * form and the bot's record, so this step loads neither.
 */
import { Code, List, PasswordInput, Text } from '@mantine/core'
import { getClubPageAddress } from '@/club/club-address.ts'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useIsClubManager } from '@/core/session/own-clubs.ts'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { BotFather } from './BotFather.tsx'
import type { Club, ClubBot, TelegramForms } from './use-telegram-settings.ts'

interface BotStepProps {
  club: Club
  /**
   * May be empty for a club without a bot. It tells whether a token is stored and its last four
   * characters, which is how the field can describe a saved token without showing it.
   */
  bot: ClubBot
  form: TelegramForms['bot']
}

export function BotStep({ club, bot, form }: BotStepProps) {
  const mayStore = useIsClubManager(club.id)
  return (
    <>
      <SectionHeading level={3} title="Инструкция" />
      <List type="ordered" my="sm">
        <List.Item>
          Откройте <BotFather /> в Telegram
        </List.Item>
        <List.Item>
          Отправьте <Code>/newbot</Code>
        </List.Item>
        <List.Item>Введите название бота (например: «{club.name} Bot»)</List.Item>
        <List.Item>Скопируйте полученный токен</List.Item>
        <List.Item>
          Отправьте <Code>/setdomain</Code>, выберите бота и укажите{' '}
          <Code>{new URL(getClubPageAddress(club, location)).hostname}</Code>: иначе игроки не смогут войти
          через Telegram на сайте клуба
        </List.Item>
      </List>
      {!bot?.token_stored && (
        <Text c="dimmed" mb="sm">
          Бот клуба открывает только аккаунты, созданные через него. Кто входил через Telegram на платформе,
          начнёт в нём новым игроком, а в профиле узнает, как стать прежним.
        </Text>
      )}
      {mayStore ? (
        <SubmitForm form={form} action="Сохранить токен" isBlocked={!form.isChanged}>
          <PasswordInput
            label="Токен бота"
            description={bot?.token_stored && `Сохранён токен, который кончается на ${bot.token_last_four}`}
            placeholder="123456789:ABCdefGHIjklMNOpqrsTUVwxyz-1234567"
            autoComplete="off"
            styles={{ input: { fontFamily: 'monospace' } }}
            {...form.field('token')}
          />
        </SubmitForm>
      ) : (
        <Text c="dimmed">Токен сохраняют владелец и администраторы клуба.</Text>
      )}
    </>
  )
}
