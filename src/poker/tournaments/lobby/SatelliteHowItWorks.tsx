/*
 * Renders a fixed guide of three steps (register, play, win a ticket) as an ordered list. The
 * titles double as React keys, so they must stay distinct.
 */
import { Gamepad2, Ticket, UserPlus } from 'lucide-react'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import classes from './Lobby.module.css'

/**
 * The const assertion keeps each entry a tuple, so the first item can be rendered as a component
 * and the others as text.
 */
const STEPS = [
  [UserPlus, 'Регистрируйся', 'Бесплатно'],
  [Gamepad2, 'Играй онлайн', 'Покажи скилл'],
  [Ticket, 'Получи билет', 'На офлайн-турнир'],
] as const

export const SatelliteHowItWorks = () => (
  <section>
    <SectionHeading title="Как это работает" />
    <ol className={classes.steps}>
      {STEPS.map(([Icon, title, text]) => (
        <li key={title}>
          <Icon size={22} aria-hidden />
          <b>{title}</b>
          <small>{text}</small>
        </li>
      ))}
    </ol>
  </section>
)
