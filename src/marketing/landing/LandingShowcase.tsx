/*
 * Shows one module of the platform at a time. The chosen id is the only state: Choices sets it,
 * the matching entry of LANDING_SHOWCASE_TABS is looked up from it, and the panel draws everything
 * from that entry.
 */
import { ChevronRight } from 'lucide-react'
import { type CSSProperties, useState } from 'react'
import { Link } from 'react-router'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { featureAddress } from '../navigation.ts'
import { Screenshots } from '../Screenshots.tsx'
import { Chips } from './Chips.tsx'
import { LandingSection } from './LandingSection.tsx'
import classes from './LandingShowcase.module.css'
import { LANDING_SHOWCASE_TABS } from './texts.ts'

const OPTIONS = LANDING_SHOWCASE_TABS.map(({ id, label, icon: Icon }) => ({
  value: id,
  label,
  icon: <Icon size={18} aria-hidden />,
}))

/** The main modules, one at a time, with their own screens. */
export function LandingShowcase() {
  const [chosen, setChosen] = useState('tournament')
  // An id without an entry falls back to the first tab. Choices gets tab.id rather than chosen, so
  // the marked option and the panel agree even then.
  const tab = LANDING_SHOWCASE_TABS.find(({ id }) => id === chosen) ?? LANDING_SHOWCASE_TABS[0]
  // The key on the panel makes React build it anew for each tab, so no state inside Screenshots is
  // carried over.
  return (
    <LandingSection
      title="Возможности платформы"
      delay={0.03}
      link={
        <Link className={classes.all} to={featureAddress('timer')}>
          Все модули <ChevronRight size={18} aria-hidden />
        </Link>
      }
    >
      <Choices label="Модуль" options={OPTIONS} value={tab.id} onChange={setChosen} />
      <div
        key={tab.id}
        className={classes.panel}
        style={{ '--frame': `var(--mantine-color-${tab.borderColor}-5)` } as CSSProperties}
      >
        <h3>{tab.title}</h3>
        <p>{tab.desc}</p>
        <Screenshots set="module" pictures={tab.screenshots} />
        <Chips texts={tab.features} />
      </div>
    </LandingSection>
  )
}
