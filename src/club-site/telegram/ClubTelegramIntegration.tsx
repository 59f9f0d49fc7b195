/*
 * Shows how far a club's Telegram connection has come, and below it either a dashboard or the
 * setup steps. The outer component loads the bot and chooses the view; Integration then derives
 * progress from the club and the bot and holds the forms and the activation that both views use.
 * The view and the open step live in the tab's details, so moving around goes through setDetails
 * and not through local state.
 */
import { Alert, Anchor, Progress, Stack } from '@mantine/core'
import { CircleCheck, CircleDashed } from 'lucide-react'
import type { OpenTab } from '@/core/panel/open-tab.ts'
import { useBot } from '@/core/site/use-bot.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import classes from './ClubTelegramIntegration.module.css'
import { FailedPosts } from './FailedPosts.tsx'
import { doneSteps, TELEGRAM_SETUP_STEPS } from './setup-steps.ts'
import { TelegramDashboard } from './TelegramDashboard.tsx'
import { TelegramSetup } from './TelegramSetup.tsx'
import {
  type Club,
  type ClubBot,
  useClubBot,
  useMiniAppActivation,
  useTelegramForms,
} from './use-telegram-settings.ts'

interface ClubTelegramProps {
  club: Club
  openTab: Pick<OpenTab, 'details' | 'setDetails'>
}

/**
 * The literal types kept by as const become the type of the view prop below.
 */
const VIEWS = [
  { value: 'dashboard', label: 'Панель' },
  { value: 'setup', label: 'Настройка' },
] as const

/** Connects the club's bot, its channel and its mini app. */
export default function ClubTelegramIntegration({ club, openTab }: ClubTelegramProps) {
  // Undefined means that there is no answer yet, which differs from an answer that the club has no
  // bot. The view switch waits for the answer, because the default view depends on it.
  const bot = useClubBot(club.id)
  // One finished step is enough to make the dashboard the default. A view chosen in the tab's
  // details wins over this.
  const isBegun = bot.data !== undefined && Object.values(doneSteps(club, bot.data)).some(Boolean)
  // Nothing is connected yet: there is nothing to look at before it is set up.
  const view = (openTab.details.view ?? (isBegun ? 'dashboard' : 'setup')) === 'setup' ? 'setup' : 'dashboard'
  return (
    <Stack gap="lg" maw="76rem">
      <SectionHeading
        level={1}
        title="Telegram Integration"
        caption="Полный контроль Mini App для вашего клуба"
      >
        {bot.data !== undefined && (
          <Choices
            label="Вид"
            options={VIEWS}
            value={view}
            onChange={(view) => openTab.setDetails({ view })}
          />
        )}
      </SectionHeading>
      <QueryState query={bot} isEmpty={() => false}>
        {(bot) => <Integration key={club.id} club={club} bot={bot} openTab={openTab} view={view} />}
      </QueryState>
    </Stack>
  )
}

interface IntegrationProps extends ClubTelegramProps {
  bot: ClubBot
  view: (typeof VIEWS)[number]['value']
}

/**
 * Keyed by the club's id where it is rendered, so another club gets fresh forms and none of the
 * text typed for the previous one.
 */
function Integration({ club, bot, openTab, view }: IntegrationProps) {
  const done = doneSteps(club, bot)
  // Counts the finished entries, so doneSteps has to answer for each listed step if 100 is to be
  // reached. Were there four steps with two done, the percentage would be 2 / 4 * 100 = 50.
  const ready = Object.values(done).filter(Boolean).length
  const percent = (ready / TELEGRAM_SETUP_STEPS.length) * 100
  // Created above the choice of view, so unsaved input and the last activation's answer survive a
  // switch between dashboard and setup. It also lets the dashboard use the mini app address as it
  // is typed in the form.
  const forms = useTelegramForms(club, bot)
  const activation = useMiniAppActivation(club.id)
  const { data: signIn } = useBot(club.id)
  // The first unfinished step in list order; undefined once all are done, which hides the reminder
  // to continue.
  const due = TELEGRAM_SETUP_STEPS.find(({ id }) => !done[id])
  // Changes view and step together, so a link from the dashboard lands on the right step.
  // TelegramSetup gets it as well, to record which step is open.
  const setUp = (step: string | undefined) => openTab.setDetails({ view: 'setup', step })
  return (
    <>
      <Card>
        <p className={classes.readiness}>
          Готовность подключения <strong data-whole={percent === 100 || undefined}>{percent}%</strong>
        </p>
        <Progress
          value={percent}
          color={percent === 100 ? 'live' : undefined}
          aria-label="Готовность подключения"
        />
        <ul className={classes.steps}>
          {TELEGRAM_SETUP_STEPS.map(({ id, name }) => (
            <li key={id} data-done={done[id] || undefined}>
              {done[id] ? (
                <CircleCheck size={16} aria-label="Готово:" />
              ) : (
                <CircleDashed size={16} aria-label="Осталось:" />
              )}
              <span>{name}</span>
            </li>
          ))}
        </ul>
      </Card>
      {signIn?.is_own_refused && (
        <Alert color="danger" role="alert">
          Telegram больше не принимает токен бота клуба, поэтому игроки входят не через него. Возьмите у
          @BotFather новый и сохраните его здесь.
        </Alert>
      )}
      <FailedPosts clubId={club.id} />
      {view === 'setup' ? (
        <TelegramSetup
          club={club}
          bot={bot}
          done={done}
          forms={forms}
          activation={activation}
          openStep={openTab.details.step}
          onOpen={setUp}
        />
      ) : (
        <>
          <TelegramDashboard
            club={club}
            bot={bot}
            address={forms.miniapp.values.mini_app_url.trim()}
            activation={activation}
            onSetUp={setUp}
          />
          {due && (
            <Alert color="warning">
              Подключение не завершено ({ready}/{TELEGRAM_SETUP_STEPS.length}).{' '}
              <Anchor component="button" type="button" inherit py="sm" my="-sm" onClick={() => setUp(due.id)}>
                Продолжить настройку →
              </Anchor>
            </Alert>
          )}
        </>
      )}
    </>
  )
}
