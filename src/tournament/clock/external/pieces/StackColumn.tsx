/*
 * Shows the prize pool, the average stack and the numbers of players, most of them ready-made in
 * counts. What is worked out here is the average stack in big blinds and the address in the QR
 * code, made of the platform's origin and the tournament's id. Nothing here listens to the clock:
 * a new level reaches the column as a new bigBlind.
 */
import { Repeat, Target, Users } from 'lucide-react'
import { QRCodeSVG } from 'qrcode.react'
import { platformHere } from '@/core/site/own-address.ts'
import { formatNumber } from '@/ui/text/format.ts'
import { formatRps } from '../../../record/money.ts'
import type { Tournament } from '../../../record/queries.ts'
import { getStackInBigBlinds } from '../../../seating/seats/seats.ts'
import type { Counts } from '../use-external-timer-data.ts'
import { DisplayCard, Figure } from './DisplayCard.tsx'
import classes from './StackColumn.module.css'

interface StackColumnProps {
  /**
   * Gives only the starting stack and the id for the link; the figures that change during play
   * come from counts.
   */
  tournament: Tournament
  /**
   * Required here, while Ticker and EndFace also accept undefined, so the parent has to hold the
   * column back until there are counts.
   */
  counts: Counts
  bigBlind: number
}

/** What is played for, and how a player stands against the field. */
export function StackColumn({ tournament, counts, bigBlind }: StackColumnProps) {
  // Without a big blind above 0 there is nothing to measure the stack in; aside is then false and
  // the card leaves its place out.
  return (
    <div className={classes.column}>
      <DisplayCard title="Призовой фонд">
        <Figure size="second" tone="gold">
          {formatRps(counts.rpsPool)}
        </Figure>
        <p className={classes.unit}>RPS POINTS</p>
      </DisplayCard>
      <DisplayCard
        title="Средний стек"
        aside={bigBlind > 0 && `${formatNumber(getStackInBigBlinds(counts.averageStack, bigBlind))} BB`}
      >
        <Figure size="second">{formatNumber(counts.averageStack)}</Figure>
        <dl className={classes.chips}>
          <div>
            <dt>Фишки в игре</dt>
            <dd>{formatNumber(counts.totalChips)}</dd>
          </div>
          <div>
            <dt>Стартовый</dt>
            <dd>{formatNumber(tournament.starting_chips)}</dd>
          </div>
        </dl>
      </DisplayCard>
      <div className={classes.last}>
        <Count icon={Users} label="Игроки" value={counts.activePlayers} />
        <Count icon={Repeat} label="Ре-энтри" value={counts.totalReentries} />
        <Count icon={Target} label="Доп." value={counts.totalAdditionalSets} />
        <QRCodeSVG
          className={classes.code}
          value={`${platformHere.origin}/online-poker?tournament=${tournament.id}`}
          level="L"
          marginSize={2}
          title="Страница турнира"
        />
      </div>
    </div>
  )
}

/**
 * The icon is renamed with a capital letter because JSX takes a lower-case tag for an HTML
 * element.
 */
const Count = ({ icon: Icon, label, value }: { icon: typeof Users; label: string; value: number }) => (
  <p className={classes.count}>
    <Icon size="1.75rem" aria-hidden />
    <b className="display">{value}</b>
    <span>{label}</span>
  </p>
)
