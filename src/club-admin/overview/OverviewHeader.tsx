/*
 * Shows a club's name, its health score in a ring, whether live changes arrive, and buttons that
 * lead elsewhere. The live state is used twice: it sets the Live or Offline label and feeds
 * healthScore together with the counts. Ownership and mayOpen decide which buttons appear and
 * where the second one leads.
 */
import { Button, RingProgress } from '@mantine/core'
import dayjs from 'dayjs'
import { ExternalLink, Timer } from 'lucide-react'
import { Link } from 'react-router'
import { useMayOpen } from '@/core/session/may-open.ts'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { type Club, useOpenClub } from '../club-context.tsx'
import { type ClubCounts, healthScore } from './figures.ts'
import classes from './OverviewHeader.module.css'
import { useIsLive } from './queries.ts'

/**
 * Both bounds are exclusive: 70 is still a warning and 40 is already danger.
 */
const toneOf = (score: number) => (score > 70 ? 'live' : score > 40 ? 'warning' : 'danger')

export function OverviewHeader({ club, figures }: { club: Club; figures: ClubCounts | undefined }) {
  const { isOwner } = useOpenClub()
  // Asked twice below: whether the club's page gets a button at all, and whether the owner's
  // button leads to a page or to the tournaments tab.
  const mayOpen = useMayOpen()
  const isLive = useIsLive(`club:${club.id}:tournaments`)
  // Undefined until the counts are there, which leaves the ring empty and shows a dash; a real 0
  // is shown as 0. Going offline takes 10 points off, so 75 drops to 65 and the tone turns from
  // live to warning.
  const score = figures && healthScore(figures, isLive)
  const clubPage = `/club/${club.id}`
  return (
    <header className={classes.header}>
      <RingProgress
        size={76}
        thickness={4}
        roundCaps
        transitionDuration={600}
        sections={score === undefined ? [] : [{ value: score, color: toneOf(score) }]}
        label={
          <span className={classes.score}>
            <b>{score ?? '–'}</b>
            <small>HEALTH</small>
          </span>
        }
      />
      <div className={classes.names}>
        <h1>{club.name}</h1>
        <span>Command Center · {dayjs().format('MMMM YYYY')}</span>
      </div>
      <div className={classes.tools}>
        <span className={classes.state} data-live={isLive || undefined} role="status">
          {isLive ? <LiveDot /> : <i />} {isLive ? 'Live' : 'Offline'}
        </span>
        {mayOpen(clubPage) && (
          <Button
            variant="default"
            component="a"
            href={clubPage}
            target="_blank"
            leftSection={<ExternalLink size={18} />}
          >
            На сайт
          </Button>
        )}
        {isOwner && (
          <Button
            variant="default"
            component={Link}
            to={mayOpen('/vovivudu') ? '/vovivudu' : '?tab=tournaments'}
            leftSection={<Timer size={18} />}
          >
            Директор
          </Button>
        )}
      </div>
    </header>
  )
}
