/*
 * Sets two players side by side and shows how they fared in the tournaments both have played. The
 * two ids go to `useHeadToHead`, and `QueryState` hands its result to the render function, which
 * draws totals, average places and one row per common tournament. Without common tournaments an
 * empty state takes their place. The button for another opponent lies outside the query's result,
 * so it doesn't depend on there being any.
 */
import { Button } from '@mantine/core'
import { Swords } from 'lucide-react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import classes from './HeadToHead.module.css'
import { useHeadToHead } from './queries.ts'

/**
 * The few fields needed to draw either side, so a search result or a public profile can serve as a
 * rival without conversion.
 */
export interface Rival {
  id: string
  name: string
  avatar_url: string | null
  elo_rating: number | null
}

interface HeadToHeadProps {
  player: Rival
  opponent: Rival
  /**
   * Only reports the wish; the opponent is held by the parent, which has to clear it.
   */
  onChooseAnother: () => void
}

/** Who of the two stood higher, over the tournaments that both have played. */
export function HeadToHead({ player, opponent, onChooseAnother }: HeadToHeadProps) {
  // The figures read from left to right as player, ties, opponent. The player's losses are the
  // opponent's wins, which is why both outer figures have the same label. The empty `<i />` stands
  // between the two average places, where the ties stand above.
  return (
    <div className={classes.dialog}>
      <div className={classes.rivals}>
        <Side rival={player} />
        <b className="display">VS</b>
        <Side rival={opponent} />
      </div>
      <QueryState query={useHeadToHead(player.id, opponent.id)}>
        {(met) =>
          met.total ? (
            <>
              <dl className={classes.figures}>
                <Figure label="Побед" value={met.wins} />
                <Figure label="Ничьих" value={met.ties} />
                <Figure label="Побед" value={met.losses} />
                <Figure label="Ср. позиция" value={met.average_place} />
                <i />
                <Figure label="Ср. позиция" value={met.opponent_average_place} />
              </dl>
              <SectionHeading level={3} title={`Общие турниры (${formatNumber(met.total)})`} />
              <RowList rows={met.tournaments}>
                {({ tournament_id, name, position, opponent_position }) => (
                  <Row
                    key={tournament_id}
                    title={name}
                    figure={
                      <span className={classes.places}>
                        <Place place={position} against={opponent_position} />
                        <small>vs</small>
                        <Place place={opponent_position} against={position} />
                      </span>
                    }
                  />
                )}
              </RowList>
            </>
          ) : (
            <EmptyState icon={Swords} title="Нет общих турниров" />
          )
        }
      </QueryState>
      <Button variant="default" onClick={onChooseAnother}>
        Выбрать другого соперника
      </Button>
    </div>
  )
}

const Side = ({ rival }: { rival: Rival }) => (
  <div>
    <PlayerAvatar player={rival} size={64} />
    <strong>{rival.name}</strong>
    <span>{formatNumber(rival.elo_rating)} ELO</span>
  </div>
)

/**
 * A null value leaves the number blank but keeps its label, since React renders nothing for null;
 * a 0 is shown as 0.
 */
const Figure = ({ label, value }: { label: string; value: number | null }) => (
  <div>
    <dd className="display">{value}</dd>
    <dt>{label}</dt>
  </div>
)

/**
 * A lower place is the better one, so the sign is taken of `against - place`. Place 2 against 5
 * gives 1, place 5 against 2 gives -1, and equal places give 0. Each row calls this twice with the
 * places swapped, so the two outcomes mirror each other.
 */
const Place = ({ place, against }: { place: number; against: number }) => (
  <span data-outcome={Math.sign(against - place)}>#{place}</span>
)
