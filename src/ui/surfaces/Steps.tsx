import { Accordion } from '@mantine/core'
import { Circle, CircleAlert, CircleCheck } from 'lucide-react'
import type { ReactNode } from 'react'
import classes from './Steps.module.css'

export interface Step<Id extends string = string> {
  id: Id
  title: string
  /** What has been reached, or what is to do. */
  summary?: string
  /** `due` wants attention; `open` can't be told from here. */
  state: 'done' | 'due' | 'open'
  content: ReactNode
}

interface StepsProps<Id extends string> {
  steps: readonly Step<Id>[]
  openStep: Id | undefined
  onOpen: (id: Id | undefined) => void
}

const marks = {
  done: { Icon: CircleCheck, label: 'Готово' },
  due: { Icon: CircleAlert, label: 'Не настроено' },
  open: { Icon: Circle, label: 'Вручную' },
}

/** What is done one after the other, each on its card; one of them is open at a time. */
export const Steps = <Id extends string>({ steps, openStep, onOpen }: StepsProps<Id>) => (
  <Accordion
    className={classes.steps}
    variant="separated"
    value={openStep ?? null}
    onChange={(id) => onOpen(steps.find((step) => step.id === id)?.id)}
  >
    {steps.map(({ id, title, summary, state, content }) => {
      const { Icon, label } = marks[state]
      return (
        <Accordion.Item key={id} value={id}>
          <Accordion.Control icon={<Icon className={classes[state]} aria-label={label} />}>
            <strong>{title}</strong>
            {summary && <span className={classes.summary}>{summary}</span>}
          </Accordion.Control>
          <Accordion.Panel>{content}</Accordion.Panel>
        </Accordion.Item>
      )
    })}
  </Accordion>
)
