/*
 * Draws the events in the order given, each with an icon, its message and the time, and animates
 * lines as they come and go. The list belongs to the parent: the clear button only calls onClear,
 * and lines leave when the events passed in no longer hold them.
 */
import { Button, ScrollArea } from '@mantine/core'
import {
  CircleCheck,
  CircleDollarSign,
  Eye,
  Flame,
  type LucideIcon,
  Play,
  Trophy,
  UserMinus,
  UserPlus,
} from 'lucide-react'
import { AnimatePresence, domAnimation, LazyMotion, MotionConfig } from 'motion/react'
import * as m from 'motion/react-m'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatClockTime } from '@/ui/text/format.ts'
import classes from './EventFeed.module.css'
import type { FeedEvent, NewsType } from './news.ts'

/**
 * Typed as a Record over NewsType, so a new type of news does not compile until it has an icon and
 * a colour here.
 */
const SIGNS: Record<NewsType, [icon: LucideIcon, colour: string]> = {
  hand_start: [Play, 'var(--live)'],
  hand_end: [CircleCheck, '#60a5fa'],
  big_pot: [CircleDollarSign, '#facc15'],
  player_join: [UserPlus, '#c084fc'],
  player_leave: [UserMinus, 'var(--text-quiet)'],
  all_in: [Flame, 'var(--danger)'],
  tournament_start: [Trophy, 'var(--warning)'],
  tournament_end: [Trophy, 'var(--text-quiet)'],
}

/**
 * AnimatePresence keeps a removed line mounted until its exit has played, and tells lines apart by
 * key, so event ids must be unique and stable. Lines present at the first render appear without
 * animation. The m elements move only because LazyMotion supplies the features, and reducedMotion
 * drops the sliding for people whose system asks for less motion.
 */
export const EventFeed = ({ events, onClear }: { events: FeedEvent[]; onClear: () => void }) => (
  <>
    <SectionHeading level={3} title="Live Events">
      <Button variant="default" disabled={!events.length} onClick={onClear}>
        Очистить
      </Button>
    </SectionHeading>
    {!events.length && (
      <EmptyState
        icon={Eye}
        title="Ожидание событий..."
        text="Раздачи, места и турниры появятся здесь сами."
      />
    )}
    <ScrollArea.Autosize mah="30rem">
      <LazyMotion features={domAnimation}>
        <MotionConfig reducedMotion="user" transition={{ duration: 0.2 }}>
          <ul className={classes.feed}>
            <AnimatePresence initial={false}>
              {events.map((event) => (
                <Line key={event.id} {...event} />
              ))}
            </AnimatePresence>
          </ul>
        </MotionConfig>
      </LazyMotion>
    </ScrollArea.Autosize>
  </>
)

/**
 * A line slides in from 20 pixels to the left and leaves 20 pixels to the right.
 */
function Line({ type, message, at }: FeedEvent) {
  // Icon needs its capital letter to be rendered as a component.
  const [Icon, colour] = SIGNS[type]
  return (
    <m.li initial={{ opacity: 0, x: -20 }} animate={{ opacity: 1, x: 0 }} exit={{ opacity: 0, x: 20 }}>
      <Icon size={18} color={colour} aria-hidden />
      <span>{message}</span>
      <time>{formatClockTime(at)}</time>
    </m.li>
  )
}
