/*
 * Renders the last setup step: a tally of what is connected, then a numbered list for trying the
 * mini app as a player would. It has no form of its own; the icons follow the done record, save
 * for the address, which counts as ready in every case.
 */
import { List } from '@mantine/core'
import { Circle, CircleCheck } from 'lucide-react'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import type { SetupStep } from './setup-steps.ts'

/**
 * The button name in the second entry repeats the text that useMiniAppActivation puts on the bot's
 * menu, so the two must change together.
 */
const PLAYERS_CHECKLIST = [
  'Открыть бота в Telegram',
  'Нажать «🎰 Открыть» в меню',
  'Убедиться, что Mini App с вашим брендингом',
  'Нажать ⋮ → «Добавить на главный экран»',
  'Зарегистрироваться в тестовом турнире',
]

export function VerifyStep({ done }: { done: Record<SetupStep, boolean> }) {
  // The const assertion keeps each entry a pair of text and boolean. Without it the name could be
  // a boolean too, which React doesn't take as a key.
  const checks = [
    ['Токен бота', done.bot],
    ['Канал подключён', done.channel],
    // Without one of its own, the club has the address that this site gives it.
    ['Mini App URL', true],
    ['Mini App активен', done.miniapp],
    ['Брендинг настроен', done.branding],
  ] as const
  return (
    <>
      <List center spacing="xs" mb="lg">
        {checks.map(([name, isDone]) => (
          <List.Item
            key={name}
            icon={
              isDone ? (
                <CircleCheck size={20} color="var(--live)" aria-label="Готово:" />
              ) : (
                <Circle size={20} color="var(--text-quiet)" aria-label="Осталось:" />
              )
            }
          >
            {name}
          </List.Item>
        ))}
      </List>
      <SectionHeading level={3} title="Чек-лист для игроков" />
      <List type="ordered" mt="sm">
        {PLAYERS_CHECKLIST.map((step) => (
          <List.Item key={step}>{step}</List.Item>
        ))}
      </List>
    </>
  )
}
