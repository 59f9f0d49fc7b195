/*
 * Shows a score, a few figures and some advice worked out from the tournament form as it currently
 * stands, saved or not. The form alone decides the score, the verdict, the skill share and the
 * warnings; the levels are used just for the pace. Nothing is stored or changed here.
 */
import { Alert, Badge } from '@mantine/core'
import { TriangleAlert } from 'lucide-react'
import { Figures } from '@/ui/figures/Figures.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import type { LevelValues } from '../levels/levels.ts'
import classes from './AnalysisTab.module.css'
import { analyseTournament, structurePace } from './tournament-analysis.ts'
import type { TournamentForm } from './tournament-form.ts'

/** What the settings mean for the players. */
export function AnalysisTab({ form, levels }: { form: TournamentForm; levels: readonly LevelValues[] }) {
  // Worked out anew on each render. The badge turns from warning to accent at a score of 60, so 59
  // still warns. Skill and luck are two sides of one number: a skill of 65 leaves 35 for luck, and
  // they add up to 100. A dash takes the place of the pace when structurePace has none to give,
  // and the advice on a deeper stack depends on a flag of its own.
  const analysis = analyseTournament(form)
  return (
    <>
      <SectionHeading level={3} title="Автоматический анализ" />
      <div className={classes.score} data-band={analysis.band}>
        <strong className="display">{analysis.score}</strong>
        <span>
          из 100
          <small>Общая оценка</small>
        </span>
        <Badge variant="filled" size="lg" color={analysis.score >= 60 ? 'accent' : 'warning'}>
          {analysis.verdict}
        </Badge>
      </div>
      <Figures
        items={[
          ['Скорость', structurePace(levels) ?? '—'],
          ['Навык', `${analysis.skill}%`],
          ['Удача', `${100 - analysis.skill}%`],
          ['Чипы/Взнос', analysis.chipsPerRouble],
        ]}
      />
      {analysis.isShallow && (
        <Alert color="warning" icon={<TriangleAlert />}>
          Низкий чип-стек увеличивает фактор удачи
        </Alert>
      )}
      <section className={classes.advice}>
        <SectionHeading level={4} title="Рекомендации" />
        {analysis.wantsDeeperStack && <p>• Рассмотрите увеличение стартового стека до 75-100 взносов</p>}
        <p>• Рекомендуемая структура блайндов: standard</p>
      </section>
    </>
  )
}
