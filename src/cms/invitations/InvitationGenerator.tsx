/*
 * Edits one invitation object and shows the posts and cards made from it side by side with the
 * form. That object is the state all parts share: choosing a tournament replaces it whole, typing
 * in a field patches a single key, and the three tabs receive it as a prop. No submit step lies
 * between, so each change reaches the previews with the next render.
 */
import { Text, Textarea, TextInput } from '@mantine/core'
import { useLasting } from '@/ui/dialogs/left.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { fillFromTournament } from './from-tournament.ts'
import classes from './InvitationGenerator.module.css'
import { type InvitationFields, SAMPLE_INVITATION } from './invitation.ts'
import { TelegramPost, WhatsAppPost } from './Posts.tsx'
import type { InvitedTournament } from './queries.ts'
import { TournamentChoice } from './TournamentChoice.tsx'
import { VisualInvitations } from './VisualInvitations.tsx'

/**
 * The key is tied to InvitationFields, so renaming a field there makes a stale entry here fail to
 * compile. The placeholder is only a hint in an empty input and never becomes a value.
 */
type Field = [key: keyof InvitationFields, label: string, placeholder?: string]

/**
 * The order here is the order on the screen, since the list is mapped straight into inputs.
 */
const STRUCTURE: Field[] = [
  ['timerDuration', 'Длительность уровней', '20 мин/уровень'],
  ['blindStructure', 'Структура блайндов', '10/20, 15/30, 20/40...'],
  ['breakInfo', 'Информация о перерыве', 'Перерыв после 4 уровня'],
  ['rebuyInfo', 'Rebuy информация', '1000₽ = 5000 фишек'],
  ['rebuyEndLevel', 'Rebuy до уровня', 'до 6 уровня'],
  ['addonInfo', 'Addon информация', '1000₽ = 5000 фишек'],
  ['addonLevel', 'Addon уровень', 'на 7 уровне'],
  ['lateRegEndLevel', 'Поздняя регистрация', 'до 6 уровня'],
  ['blindLevels', 'Детали уровней', 'Уровни по 20 минут'],
]

/** Makes posts and cards of a tournament. Nothing is stored: what it makes is copied or opened. */
export default function InvitationGenerator() {
  // Starts from the sample, so the previews have something to show before a tournament is chosen.
  const [invitation, setInvitation] = useLasting('invitation', SAMPLE_INVITATION)
  // Merges into the latest state rather than the rendered one, so two changes in a row don't undo
  // each other. Typing a time calls this with { time: '19:00' } and leaves the other fields as
  // they were.
  const change = (part: Partial<InvitationFields>) => setInvitation((before) => ({ ...before, ...part }))
  // Replaces the whole invitation, since fillFromTournament returns a value for every field.
  // Whatever was typed by hand before is gone, so edits belong after the choice.
  const fill = (tournament: InvitedTournament) => {
    setInvitation(fillFromTournament(tournament))
    toast.success('Данные загружены', `Информация о турнире "${tournament.name}" обновлена в карточках`)
  }
  // Called as a plain function, not rendered as a component: a component defined in here would be
  // a new type on each render, and its input would be remounted and lose focus at every letter.
  // The key serves the places where the results stand in arrays, such as the rows and the
  // structure list.
  const input = ([key, label, placeholder]: Field) => (
    <TextInput
      key={key}
      label={label}
      placeholder={placeholder}
      value={invitation[key]}
      onChange={(event) => change({ [key]: event.currentTarget.value })}
    />
  )

  return (
    <div className={classes.generator}>
      <div className={classes.column}>
        <Card
          level={1}
          title="Генератор приглашений для соцсетей"
          caption="Создавайте стильные приглашения для WhatsApp, Telegram и Instagram"
        >
          <TournamentChoice onChoose={fill} />
          {input(['contactInfo', 'Контакт для регистрации', '@username или номер телефона'])}
        </Card>
        <Card level={2} title="Настройка приглашения">
          {input(['title', 'Название турнира'])}
          <FieldRow>{[input(['date', 'Дата']), input(['time', 'Время'])]}</FieldRow>
          {input(['location', 'Место'])}
          <FieldRow>{[input(['buyIn', 'Бай-ин']), input(['prizePool', 'Призовой фонд'])]}</FieldRow>
          <Textarea
            label="Описание"
            placeholder="Краткое описание турнира..."
            rows={2}
            value={invitation.description}
            onChange={(event) => change({ description: event.currentTarget.value })}
          />
        </Card>
        <Card level={2} title="Структура турнира" caption="Подробная информация о формате и правилах турнира">
          <FieldRow least="12.5rem">{STRUCTURE.map(input)}</FieldRow>
          <Text size="sm" c="dimmed">
            Структура блайндов и детали уровней — для себя: в посты и карточку они не входят.
          </Text>
        </Card>
      </div>
      <div className={classes.results}>
        <PanelTabs
          label="Готовые приглашения"
          tabs={[
            { id: 'whatsapp', label: 'WhatsApp', content: <WhatsAppPost invitation={invitation} /> },
            { id: 'telegram', label: 'Telegram', content: <TelegramPost invitation={invitation} /> },
            { id: 'visual', label: 'Визуальные', content: <VisualInvitations invitation={invitation} /> },
          ]}
        />
      </div>
    </div>
  )
}
