/*
 * Guides an administrator through setting up the platform's Telegram bot and shows how far that
 * has come. One query brings the bot and its webhook; from these the page derives the status card
 * and the state of the steps that can be checked. The remaining steps are instructions to follow
 * by hand. The configuration hook supplies what the webhook step needs, and the refresh button
 * asks for the status again.
 */
import { Alert, Anchor, Badge, Group, Stack } from '@mantine/core'
import type { ReactNode } from 'react'
import { PLATFORM_ADDRESS } from '@/core/site/settings.ts'
import { useLasting } from '@/ui/dialogs/left.ts'
import { RefreshButton } from '@/ui/feedback/RefreshButton.tsx'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { Facts } from '@/ui/figures/Facts.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { type Step, Steps } from '@/ui/surfaces/Steps.tsx'
import classes from './BotSetupPage.module.css'
import { CheckStep, CreateBotStep, MiniAppStep, ServerStep, WebhookStep } from './BotSetupSteps.tsx'
import { SERVER } from './deployment.ts'
import { useBotConfiguration, usePlatformBot } from './platform-bot.ts'

/**
 * One address for the Mini App step, the webhook step and the quick link, so that the three can't
 * drift apart.
 */
const ADDRESS = `${PLATFORM_ADDRESS}/telegram`

/**
 * Opens in a new tab, so the guide stays where it was. `noopener` keeps the opened page from
 * reaching back to this window, and `noreferrer` from learning where the visitor came from.
 */
const Outside = ({ to, children }: { to: string; children: ReactNode }) => (
  <Anchor href={to} target="_blank" rel="noopener noreferrer">
    {children}
  </Anchor>
)

/** What the platform's own bot needs, step by step, and how far it has come. */
export default function BotSetupPage() {
  const query = usePlatformBot()
  const configuration = useBotConfiguration()
  // Starts with no step chosen; `Steps` reports a change through `setOpenStep`, and the ids of the
  // steps below are the values.
  const [openStep, setOpenStep] = useLasting<string | undefined>('step', undefined)
  // Undefined while the answer is awaited, after a failure without data, and when there is no bot;
  // the first step is due in all three cases.
  const username = query.data?.bot?.username
  const webhook = query.data?.webhook
  // An empty address counts as no webhook, just like a missing one.
  const isHeard = Boolean(webhook?.url)
  // The steps with state `open` stay so, because nothing loaded here tells whether they were done.
  // The webhook step asks for more than an address: with one set but a last error reported, its
  // summary says configured while its state is `due`, which keeps attention on it.
  const steps: Step[] = [
    {
      id: 'bot',
      title: '1. Создание бота в Telegram',
      summary: username ? `Бот @${username} активен` : 'Нужно создать бота',
      state: username ? 'done' : 'due',
      content: <CreateBotStep />,
    },
    {
      id: 'mini-app',
      title: '2. Настройка Mini App в BotFather',
      summary: 'Ручная настройка через BotFather',
      state: 'open',
      content: <MiniAppStep address={ADDRESS} />,
    },
    {
      id: 'webhook',
      title: '3. Автоматическая настройка (Webhook + Команды)',
      summary: isHeard ? 'Webhook и команды настроены' : 'Нажмите кнопку для автонастройки',
      state: isHeard && !webhook?.last_error_message ? 'done' : 'due',
      content: <WebhookStep address={ADDRESS} {...configuration} />,
    },
    {
      id: 'server',
      title: `4. Настройка на VPS (${SERVER.provider})`,
      summary: 'Переменные окружения на сервере',
      state: 'open',
      content: <ServerStep />,
    },
    {
      id: 'check',
      title: '5. Проверка работоспособности',
      summary: 'Убедитесь что всё работает',
      state: 'open',
      content: <CheckStep username={username} />,
    },
  ]
  // The status card waits for the first answer, but the steps are drawn at once and may change
  // from due to done when it comes. An error of the query appears below the facts and doesn't
  // replace them. The row for queued updates is left out when their number is 0 or unknown, and
  // the link to the bot when it has no username.
  return (
    <Stack component="main" gap="lg" className={classes.page}>
      <SectionHeading level={1} title="Настройка Telegram бота" caption="Пошаговая инструкция">
        <RefreshButton isBusy={query.isFetching} onClick={() => query.refetch()} />
      </SectionHeading>
      <Card title="Текущий статус">
        {query.isPending ? (
          <WaitingState text="Проверка..." />
        ) : (
          <>
            <Facts
              items={[
                [
                  'Бот',
                  username ? (
                    <Badge key="bot" color="live" tt="none">
                      @{username}
                    </Badge>
                  ) : (
                    <Badge key="bot" color="danger">
                      Не найден
                    </Badge>
                  ),
                ],
                [
                  'Webhook',
                  <Badge key="webhook" color={isHeard ? 'live' : 'danger'}>
                    {isHeard ? 'Активен' : 'Не настроен'}
                  </Badge>,
                ],
                ...(webhook?.pending_update_count
                  ? ([['В очереди', <Badge key="queue">{webhook.pending_update_count}</Badge>]] as const)
                  : []),
              ]}
            />
            {query.error && <Alert color="warning">{query.error.message}</Alert>}
            {webhook?.last_error_message && (
              <Alert color="danger">Последняя ошибка: {webhook.last_error_message}</Alert>
            )}
          </>
        )}
      </Card>
      <Steps steps={steps} openStep={openStep} onOpen={setOpenStep} />
      <Card title="Быстрые ссылки">
        <Group gap="lg">
          <Outside to="https://t.me/BotFather">@BotFather</Outside>
          {username && <Outside to={`https://t.me/${username}`}>@{username}</Outside>}
          <Outside to={ADDRESS}>Mini App URL</Outside>
          <Outside to="https://core.telegram.org/bots/webapps">Документация Telegram</Outside>
        </Group>
      </Card>
    </Stack>
  )
}
