/*
 * Shows one of three cards about installing the panel, or nothing at all. The installation hook
 * says whether the app is installed, whether the card was closed and whether the browser can
 * install directly; the detected platform picks the written steps for when it can't. The checks
 * run in a fixed order: installed, dismissed, direct install, instructions. Each outcome is drawn
 * by the same `Banner`, which shows a title, a button, a close mark or further content only when
 * given them.
 */
import { Button, CloseButton } from '@mantine/core'
import { CircleCheck, Download, Globe, type LucideIcon, Smartphone } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { useInstallation } from '@/core/device/installation.ts'
import classes from './ClubAdminInstallBanner.module.css'
import { detectInstallPlatform, type InstallPlatform, isDismissed } from './install-platform.ts'

/**
 * Changing this key makes earlier dismissals unfindable, so closed cards would come back.
 */
const DISMISSED_KEY = 'club_admin_install_dismissed'
/**
 * The clock is read on every call, not once at load, so a page left open can see the day run out.
 */
const isClosedToday = (stored: string | null) => isDismissed(stored, backendNow())

/**
 * The deed is the part set in bold. It also serves as the React key of its list item, so two steps
 * of one platform must not share it.
 */
type Step = [lead: string, deed: string, tail?: string]

interface Instructions {
  icon: LucideIcon
  text: string
  heading?: string
  steps: Step[]
  advice?: Step
}

/**
 * Partial on purpose: `chrome` has no steps, so there the card appears only when the browser can
 * install directly.
 */
const INSTRUCTIONS: Partial<Record<InstallPlatform, Instructions>> = {
  yandex: {
    icon: Globe,
    text: 'Для полноэкранного режима и push-уведомлений',
    heading: 'Яндекс.Браузер:',
    steps: [
      ['Нажмите ', '⋮', ' (три точки) в правом нижнем углу'],
      ['Выберите ', '«Добавить ярлык»'],
      ['Нажмите ', '«Добавить»'],
    ],
    advice: [
      '💡 ',
      'Рекомендуем Google Chrome',
      ' — в нём приложение автоматически открывается в полноэкранном режиме',
    ],
  },
  'mac-safari': {
    icon: Smartphone,
    text: 'Для надёжных push-уведомлений в Safari',
    steps: [
      ['Откройте меню ', '«Файл»', ' в Safari'],
      ['Выберите ', '«Добавить в Dock»'],
    ],
  },
  ios: {
    icon: Smartphone,
    text: 'Для надёжных push-уведомлений на iOS',
    steps: [
      ['Нажмите ', '«Поделиться»', ' (иконка ↑) внизу Safari'],
      ['Выберите ', '«На экран Домой»'],
      ['Нажмите ', '«Добавить»'],
    ],
  },
}

/** Invites the staff to install the panel: only then do pushes arrive reliably. */
export function ClubAdminInstallBanner() {
  // The hook gets the key and the test for a stored value; this component never touches the
  // storage itself.
  const { installed, dismissed, canInstall, install, dismiss } = useInstallation(DISMISSED_KEY, isClosedToday)
  const [showInstructions, setShowInstructions] = useState(false)
  const instructions = INSTRUCTIONS[detectInstallPlatform()]
  // Stands before the check for `dismissed`, so the confirmation shows even to someone who closed
  // the invitation. It passes no `onClose` and therefore can't be closed.
  if (installed) {
    return (
      <Banner icon={CircleCheck} text="Приложение установлено — push-уведомления работают надёжно" isDone />
    )
  }
  if (dismissed) return null
  // A real install button wins over written steps: a platform listed in `INSTRUCTIONS` shows them
  // only when `canInstall` is false.
  if (canInstall) {
    return (
      <Banner
        icon={Download}
        title="Установить как приложение"
        text="Push-уведомления + быстрый доступ"
        onClose={dismiss}
        action={<Button onClick={install}>Установить</Button>}
      />
    )
  }
  // Reached, for example, on `chrome` when `canInstall` is false: there is neither a button nor a
  // text to offer.
  if (!instructions) return null
  const { icon, text, heading, steps, advice } = instructions
  return (
    <Banner
      icon={icon}
      title="Установите как приложение"
      text={text}
      onClose={dismiss}
      action={
        <Button
          variant="default"
          aria-expanded={showInstructions}
          onClick={() => setShowInstructions(!showInstructions)}
        >
          {showInstructions ? 'Скрыть' : 'Как?'}
        </Button>
      }
    >
      {showInstructions && (
        <div className={classes.steps}>
          {heading && <strong>{heading}</strong>}
          <ol>
            {steps.map((step) => (
              <li key={step[1]}>
                <StepText step={step} />
              </li>
            ))}
          </ol>
          {advice && (
            <p>
              <StepText step={advice} />
            </p>
          )}
        </div>
      )}
    </Banner>
  )
}

const StepText = ({ step: [lead, deed, tail] }: { step: Step }) => (
  <>
    {lead}
    <strong>{deed}</strong>
    {tail}
  </>
)

interface BannerProps {
  icon: LucideIcon
  title?: string
  text: string
  /**
   * Becomes the `data-done` attribute for the stylesheet; left undefined, React omits the
   * attribute.
   */
  isDone?: boolean
  action?: ReactNode
  onClose?: () => void
  children?: ReactNode
}

/**
 * The icon is renamed with a capital because JSX takes a lowercase tag for an HTML element.
 */
const Banner = ({ icon: Icon, title, text, isDone, action, onClose, children }: BannerProps) => (
  <aside className={classes.banner} data-done={isDone}>
    <Icon className={classes.icon} size={22} aria-hidden />
    <div className={classes.text}>
      {title && <strong>{title}</strong>}
      <span>{text}</span>
    </div>
    {action}
    {onClose && <CloseButton aria-label="Закрыть" size={44} iconSize={20} onClick={onClose} />}
    {children}
  </aside>
)
