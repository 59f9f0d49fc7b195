/*
 * Lays out the Telegram setup as five steps, each pairing a title and a summary with the form or
 * list that belongs to it. Progress, forms and the open step all come in as props, so this
 * component only matches them up by step id and reports a change of the open step through onOpen.
 */
import { Steps } from '@/ui/surfaces/Steps.tsx'
import { BotStep } from './BotStep.tsx'
import { BrandingStep } from './BrandingStep.tsx'
import { ChannelStep } from './ChannelStep.tsx'
import { MiniAppStep } from './MiniAppStep.tsx'
import type { SetupStep } from './setup-steps.ts'
import type { Club, ClubBot, MiniAppActivation, TelegramForms } from './use-telegram-settings.ts'
import { VerifyStep } from './VerifyStep.tsx'

interface TelegramSetupProps {
  club: Club
  bot: ClubBot
  done: Record<SetupStep, boolean>
  forms: TelegramForms
  activation: MiniAppActivation
  /**
   * Wider than SetupStep, so it may hold a text that names no step.
   */
  openStep: string | undefined
  onOpen: (step: SetupStep | undefined) => void
}

export function TelegramSetup(props: TelegramSetupProps) {
  const { club, bot, done, forms, activation, openStep, onOpen } = props
  // Each id must be a key of done, because it looks up its own state there; the const assertion
  // keeps the ids literal for that.
  const steps = [
    {
      id: 'bot',
      title: 'Шаг 1 — Создание бота',
      summary: done.bot ? 'Токен подключён' : 'Создайте бота через @BotFather',
      content: <BotStep club={club} bot={bot} form={forms.bot} />,
    },
    {
      id: 'channel',
      title: 'Шаг 2 — Канал публикаций',
      summary: done.channel ? `Канал: ${bot?.telegram_channel_id}` : 'Подключите Telegram-канал',
      content: <ChannelStep form={forms.channel} />,
    },
    {
      id: 'branding',
      title: 'Шаг 3 — Брендинг клуба',
      summary: 'Логотип и цветовая схема Mini App',
      content: <BrandingStep club={club} form={forms.branding} />,
    },
    {
      id: 'miniapp',
      title: 'Шаг 4 — Активация Mini App',
      summary: done.miniapp ? 'Mini App активен' : 'Привяжите Mini App к боту',
      content: <MiniAppStep club={club} hasBot={done.bot} form={forms.miniapp} activation={activation} />,
    },
    {
      id: 'verify',
      title: 'Шаг 5 — Проверка',
      summary: done.verify ? 'Всё подключено!' : 'Проверьте работу системы',
      content: <VerifyStep done={done} />,
    },
  ] as const
  // The lookup turns an openStep that matches no id into undefined: 'channel' comes out as itself,
  // 'foo' as undefined.
  return (
    <Steps
      steps={steps.map((step) => ({ ...step, state: done[step.id] ? 'done' : 'due' }))}
      openStep={steps.find(({ id }) => id === openStep)?.id}
      onOpen={onOpen}
    />
  )
}
