/*
 * Shows the result of a finished tournament: the winner on a card of his own, then the others who
 * are out in an EntryList. Everything comes from the entry panel passed in, whose dialog is
 * rendered here too so that the row actions can use it.
 */
import { Crown, Trophy } from 'lucide-react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, PLAYERS } from '@/ui/text/format.ts'
import { getPlace } from '../ending/places.ts'
import { EntryList } from '../entries/EntryList.tsx'
import { useNamesakes } from '../entries/use-namesakes.ts'
import type { EntryPanel } from '../use-entry-panel.tsx'
import classes from './FinalStandings.module.css'

/** What stands where the tables were once a tournament is over: who has won, and everybody's place. */
export function FinalStandings({ panel }: { panel: EntryPanel }) {
  const { eliminated } = panel.lists
  // Looked up by entry id; only a winner found in it gets the small extra text beside his name.
  const apart = useNamesakes(panel.tournament.clan_id, panel.entries)
  // Undefined when nobody holds first place; the card is then left out and the list shows
  // everyone. Otherwise he is filtered out of the list by identity, so he isn't shown twice. The
  // empty state also requires that there is no winner: a sole entrant who won leaves the list
  // empty, yet somebody did play.
  const winner = eliminated.find((entry) => getPlace(entry) === 1)
  return (
    <section className={classes.standings} aria-label="Итоги турнира">
      <SectionHeading
        level={3}
        title="Итоги турнира"
        caption={eliminated.length > 0 && counted(eliminated.length, PLAYERS)}
      />
      {winner && (
        <div className={classes.winner}>
          <PlayerAvatar player={winner.player} size={72} drawn />
          <p>
            <strong>{winner.player?.name ?? 'Без имени'}</strong>
            {apart.has(winner.id) && <small>{apart.get(winner.id)}</small>}
            <span>
              <Crown size={18} aria-hidden /> Победитель
            </span>
          </p>
        </div>
      )}
      <EntryList
        panel={panel}
        entries={eliminated.filter((entry) => entry !== winner)}
        rowActions={panel.rowActions.eliminated}
        empty={
          !winner && <EmptyState icon={Trophy} title="Турнир завершён" text="Мест нет: никто не играл" />
        }
      />
      {panel.dialog}
    </section>
  )
}
