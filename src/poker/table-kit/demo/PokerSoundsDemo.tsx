/*
 * Lists the table's sounds as buttons that play them, in a dialog or, when `embedded`, in place.
 * The sounds and notes are plain data; `Sounds` walks through them and calls the chosen method on
 * what `usePokerSounds` returns. The name pressed last stays in state for half a second, so that
 * its button can be marked.
 */
import { UnstyledButton } from '@mantine/core'
import { Volume2 } from 'lucide-react'
import { useState } from 'react'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { type PokerSounds, usePokerSounds } from '../sounds.ts'
import classes from './PokerSoundsDemo.module.css'

/**
 * The last item is the key of a `PokerSounds` member; the `play` pattern keeps other members out,
 * and a misspelt key fails to compile.
 */
type Sound = [name: string, description: string, play: keyof PokerSounds & `play${string}`]

/**
 * Names must differ across all groups, not just within one: `pressed` is compared with them, so
 * two alike would be marked together.
 */
const GROUPS: { title?: string; sounds: Sound[] }[] = [
  {
    sounds: [
      ['Чек', 'Двойной стук по столу', 'playCheck'],
      ['Колл', 'Бросок фишки', 'playCall'],
      ['Фолд', 'Сброс карт', 'playFold'],
      ['Бет', 'Ставка фишки', 'playBet'],
      ['Рейз', 'Стопка фишек', 'playRaise'],
      ['Олл-ин', 'Все фишки', 'playAllIn'],
    ],
  },
  {
    title: 'Звуки фишек',
    sounds: [
      ['Фишка', 'Одна фишка', 'playChipSingle'],
      ['Стопка', 'Стопка фишек', 'playChipStack'],
      ['Скольжение', 'Фишки скользят', 'playChipSlide'],
    ],
  },
  {
    title: 'Звуки карт',
    sounds: [
      ['Раздача', 'Карта летит', 'playDeal'],
      ['Переворот', 'Карта открывается', 'playCardFlip'],
      ['Тасовка', 'Перемешивание', 'playShuffle'],
    ],
  },
]

const NOTES = [
  ['Чек', '— глухой двойной стук по столу'],
  ['Колл', '— бросок керамической фишки'],
  ['Рейз', '— каскад нескольких фишек'],
  ['Скольжение', '— фишки едут по столу'],
] as const

/**
 * Added to the notes in the dialog only; the embedded list goes without it.
 */
const WIN_NOTE = ['Выигрыш', '— сбор банка победителем'] as const

const PRESSED_MS = 500

interface PokerSoundsDemoProps {
  isOpen: boolean
  onClose: () => void
  /** In place, without a dialog around it. */
  embedded?: boolean
}

/** Every sound of the table, to be listened to. */
export default function PokerSoundsDemo({ isOpen, onClose, embedded = false }: PokerSoundsDemoProps) {
  if (embedded) return isOpen && <Sounds notes={NOTES} isWide />
  return (
    <Modal
      opened={isOpen}
      onClose={onClose}
      title={
        <span className={classes.title}>
          <Volume2 size={20} aria-hidden />
          Демо звуков
        </span>
      }
    >
      <p className={classes.hint}>Нажмите для прослушивания</p>
      <Sounds notes={[...NOTES, WIN_NOTE]} />
    </Modal>
  )
}

function Sounds({ notes, isWide }: { notes: readonly (readonly [string, string])[]; isWide?: boolean }) {
  const sounds = usePokerSounds()
  const [pressed, setPressed] = useState<string>()
  const press = ([name, , play]: Sound) => {
    sounds[play]()
    setPressed(name)
    // Clears the mark only while it is still this sound's. With «Чек» pressed at 0 ms and «Колл»
    // at 300, the timer at 500 finds «Колл» and leaves it; the one at 800 clears it.
    setTimeout(() => setPressed((current) => (current === name ? undefined : current)), PRESSED_MS)
  }
  // Inside the loop `sounds` is the list of the group and hides the hook's object of that name,
  // which `press` still reaches.
  return (
    <>
      {GROUPS.map(({ title, sounds }) => (
        <section key={title} className={classes.sounds} data-wide={isWide}>
          {title && <h4>{title}</h4>}
          {sounds.map((sound) => (
            <UnstyledButton
              key={sound[0]}
              data-stepper
              data-pressed={pressed === sound[0] || undefined}
              onClick={() => press(sound)}
            >
              <b>{sound[0]}</b>
              <small>{sound[1]}</small>
            </UnstyledButton>
          ))}
        </section>
      ))}
      <div className={classes.notes}>
        💡 Описание звуков:
        <ul>
          {notes.map(([name, text]) => (
            <li key={name}>
              <b>{name}</b> {text}
            </li>
          ))}
        </ul>
      </div>
    </>
  )
}
