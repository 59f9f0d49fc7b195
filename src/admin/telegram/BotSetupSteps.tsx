/*
 * Draws the written steps for setting up a Telegram bot, from creating it in BotFather to checking
 * that it answers. The components keep no state of their own: the mini app's address, the bot's
 * username and the progress of the configuring call come in as props, and some names of the
 * server's settings come from `SERVER`. `WebhookStep` is the one that changes something, by
 * handing the address to `configure`; the others tell the reader what to do by hand. Given
 * different addresses, `MiniAppStep` and `WebhookStep` would lead the same bot to different pages.
 */
import { Alert, Anchor, Button, Code, Divider, List, Loader, Stack, Text } from '@mantine/core'
import { BotFather } from '@/club-site/telegram/BotFather.tsx'
import { platformName } from '@/core/site/platform-name.ts'
import { BACKEND_URL } from '@/core/site/settings.ts'
import { CopyField } from '@/ui/copying/CopyField.tsx'
import { SERVER } from './deployment.ts'
import type { useBotConfiguration } from './platform-bot.ts'

/**
 * The token is not taken in here: the reader copies it, and the note names the setting under which
 * the server holds it, which is the same name that `SETTINGS` lists for `ServerStep`. The example
 * of a bot's name follows the site through `platformName()`, while the username and the token are
 * fixed samples that show the form only.
 */
export const CreateBotStep = () => (
  <Stack gap="sm">
    <Text>Если бот ещё не создан:</Text>
    <List type="ordered">
      <List.Item>
        Откройте <BotFather /> в Telegram
      </List.Item>
      <List.Item>
        Отправьте команду <Code>/newbot</Code>
      </List.Item>
      <List.Item>
        Введите имя бота (например: <strong>{platformName()}</strong>)
      </List.Item>
      <List.Item>
        Введите username бота (например: <strong>my_poker_club_bot</strong>)
      </List.Item>
      <List.Item>
        Скопируйте полученный <strong>токен</strong> (формат: <Code>123456789:ABC…</Code>)
      </List.Item>
    </List>
    <Alert color="gray">
      Токен бота уже настроен на сервере как <Code>TELEGRAM_BOT_TOKEN</Code>. Менять его нужно только при
      смене бота.
    </Alert>
  </Stack>
)

/**
 * One definition for both places in `MiniAppStep`, so that the menu button and the Mini App
 * setting are given the same text to copy.
 */
const Address = ({ address }: { address: string }) => <CopyField label="Адрес" value={address} done={null} />

/**
 * BotFather keeps the menu button and the Mini App as two settings, so the same address is shown
 * twice, each time under the list that asks for it. Doing only the first list leaves the app off
 * Telegram's home screen, which is what the warning at the end is about.
 */
export const MiniAppStep = ({ address }: { address: string }) => (
  <Stack gap="sm">
    <Text>
      Для того чтобы приложение открывалось <strong>с домашнего экрана Telegram</strong> (раздел Apps), нужно:
    </Text>
    <List type="ordered">
      <List.Item>
        Откройте <BotFather />
      </List.Item>
      <List.Item>
        Отправьте <Code>/mybots</Code> → выберите вашего бота
      </List.Item>
      <List.Item>
        Нажмите <strong>Bot Settings → Menu Button → Configure</strong>
      </List.Item>
      <List.Item>Отправьте URL приложения:</List.Item>
    </List>
    <Address address={address} />
    <Divider />
    <Text>Настройка Mini App (для домашнего экрана):</Text>
    <List type="ordered">
      <List.Item>
        В BotFather: <strong>Bot Settings → Mini App → Enable Mini App</strong>
      </List.Item>
      <List.Item>Отправьте тот же URL:</List.Item>
    </List>
    <Address address={address} />
    <Alert color="warning">
      <strong>Важно:</strong> Без включения Mini App в BotFather, приложение не появится на домашнем экране
      Telegram (раздел Apps).
    </Alert>
  </Stack>
)

/**
 * The props are whatever `useBotConfiguration` returns, plus the address. The caller runs the hook
 * and passes its result on, so a field renamed there shows up here as a type error. The import is
 * of the type alone and brings no code of the hook along.
 */
interface WebhookStepProps extends ReturnType<typeof useBotConfiguration> {
  address: string
}

/**
 * While a call runs the button is disabled, so a second click can't start another one. The success
 * message needs only that `answer` is there: the hook sets it after a successful reply and empties
 * it at the start of each run, so an earlier success doesn't stay beside a new attempt. The
 * answer's own message and instructions are not shown here.
 */
export const WebhookStep = ({ address, configure, isConfiguring, failure, answer }: WebhookStepProps) => (
  <Stack gap="sm">
    <Text>Эта кнопка автоматически настроит:</Text>
    <List>
      <List.Item>
        <strong>Webhook</strong> — бот будет получать сообщения от пользователей
      </List.Item>
      <List.Item>
        <strong>Кнопку меню</strong> — «Открыть приложение» в чате с ботом
      </List.Item>
      <List.Item>
        <strong>Команды</strong> — /start, /app
      </List.Item>
    </List>
    <Button
      disabled={isConfiguring}
      leftSection={isConfiguring && <Loader size="xs" color="gray" />}
      onClick={() => configure(address)}
    >
      {isConfiguring ? 'Настройка...' : '⚡ Настроить автоматически'}
    </Button>
    {failure && (
      <Alert color="danger" role="alert">
        {failure}
      </Alert>
    )}
    {answer && (
      <Alert color="live" role="status">
        ✅ Настройка выполнена успешно!
      </Alert>
    )}
  </Stack>
)

/**
 * Put together once, when the module loads. The names on the left of the last two lines come from
 * `SERVER`, so the third reads `BACKEND_URL=` followed by the address this site itself uses. The
 * other values are placeholders for the reader to replace; no real key belongs here, since this
 * text is part of what the browser loads.
 */
const SETTINGS = [
  'TELEGRAM_BOT_TOKEN=ваш_токен_бота',
  'INTERNAL_AUTH_SECRET=секретный_ключ',
  `${SERVER.address}=${BACKEND_URL}`,
  `${SERVER.key}=ваш_service_role_key`,
].join('\n')

export const ServerStep = () => (
  <Stack gap="sm">
    <Text>
      На VPS убедитесь, что в <Code>{SERVER.settingsFile}</Code> указаны:
    </Text>
    <Code block>{SETTINGS}</Code>
    <Text>
      А также в <Code>docker-compose.yml</Code> в секции <Code>edge-functions → environment</Code>{' '}
      продублированы те же переменные.
    </Text>
    <Alert color="gray">
      После изменения .env перезапустите контейнеры: <Code>docker compose down && docker compose up -d</Code>
    </Alert>
  </Stack>
)

export const CheckStep = ({ username }: { username?: string }) => (
  <Stack gap="sm">
    <Text>Чек-лист:</Text>
    <List type="ordered">
      <List.Item>
        Откройте бота в Telegram{' '}
        {username && (
          <Anchor href={`https://t.me/${username}`} target="_blank" rel="noopener noreferrer">
            @{username}
          </Anchor>
        )}
      </List.Item>
      <List.Item>
        Нажмите <strong>/start</strong> — должно появиться приветствие с кнопкой «Открыть приложение»
      </List.Item>
      <List.Item>Нажмите кнопку — должно открыться Mini App внутри Telegram</List.Item>
      <List.Item>
        Проверьте <strong>/stats</strong> — если профиль привязан, покажет статистику
      </List.Item>
      <List.Item>
        Проверьте <strong>/tournaments</strong> — покажет активные турниры
      </List.Item>
    </List>
    <Divider />
    <Text>Частые проблемы:</Text>
    <List>
      <List.Item>
        <strong>Бот не отвечает</strong> — проверьте webhook URL и переменные окружения на VPS
      </List.Item>
      <List.Item>
        <strong>Mini App не открывается</strong> — проверьте URL в BotFather и SSL сертификат
      </List.Item>
      <List.Item>
        <strong>Авторизация не работает</strong> — проверьте INTERNAL_AUTH_SECRET совпадает на VPS
      </List.Item>
      <List.Item>
        <strong>Нет на домашнем экране</strong> — включите Mini App в BotFather (шаг 2)
      </List.Item>
    </List>
  </Stack>
)
