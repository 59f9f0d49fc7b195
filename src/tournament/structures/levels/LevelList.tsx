import { Button, Group } from '@mantine/core'
import { Coffee, Plus } from 'lucide-react'
import { Fragment, type ReactNode } from 'react'
import classes from './LevelList.module.css'
import { LevelListRow } from './LevelListRow.tsx'
import { addBreak, addLevel, type ChangeLevels, findUnplayable, type StructureLevel } from './levels.ts'

interface LevelListProps {
  levels: StructureLevel[]
  /** Must stay the same function: a long list then redraws only the row that changes. */
  onChange: ChangeLevels
  /** How long an added level lasts. */
  levelSeconds?: number
  /** Of a tournament that is played: marks where it stands. */
  currentLevel?: number
  /** Why it can't be stored. */
  error?: ReactNode
}

const stageOf = (level: number, current = 0) =>
  level === current ? 'now' : level < current ? 'over' : undefined

/** A structure to edit row by row, before it is stored anywhere. */
export function LevelList({ levels, onChange, levelSeconds, currentLevel, error }: LevelListProps) {
  const faulty = error ? findUnplayable(levels) : undefined
  return (
    <div>
      <table className={classes.table}>
        <thead>
          <tr>
            <th className={classes.number}>№</th>
            <th>SB</th>
            <th>BB</th>
            <th>Анте</th>
            <th className={classes.minutes}>Время</th>
            <th className={classes.actions} aria-label="Действия" />
          </tr>
        </thead>
        <tbody>
          {levels.map((row, index) => (
            <Fragment key={row.level}>
              <LevelListRow
                row={row}
                index={index}
                stage={stageOf(row.level, currentLevel)}
                isLast={index === levels.length - 1}
                onChange={onChange}
              />
              {row === faulty && (
                <tr>
                  <td className={classes.fault} colSpan={6} role="alert">
                    {error}
                  </td>
                </tr>
              )}
            </Fragment>
          ))}
        </tbody>
      </table>
      <Group mt="md" gap="md">
        <Button
          variant="default"
          leftSection={<Plus size={18} />}
          onClick={() => onChange((rows) => addLevel(rows, levelSeconds))}
        >
          Добавить уровень
        </Button>
        <Button variant="default" leftSection={<Coffee size={18} />} onClick={() => onChange(addBreak)}>
          Добавить перерыв
        </Button>
      </Group>
    </div>
  )
}
