/*
 * Shows the bounty on the player's head as a button that opens a panel with his knockouts and what
 * he has collected. The figures come from his entry for this tournament among all his own. When
 * its knockout count rises, the button says KO! for two seconds in place of the bounty. Without
 * such an entry, or in a format other than `pko`, nothing is rendered.
 */
import { Crosshair, Crown } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { Popover } from '@/ui/dialogs/Popover.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { useOnlineTournament, useOwnOnlineEntries } from '../queries.ts'
import classes from './Bounty.module.css'

const FLASH_MS = 2000

/** True for a moment after the number has grown. */
function useFlash(count: number | undefined): boolean {
  // The count of the last effect, kept in a ref because changing it needs no new render.
  const before = useRef(count)
  const [isOn, setIsOn] = useState(false)
  useEffect(() => {
    // The first count to arrive is no growth: from undefined to 3 nothing flashes, from 3 to 4 it
    // does. A count that goes missing becomes NaN, which is greater than nothing.
    const hasGrown = before.current !== undefined && Number(count) > before.current
    // Stored before the early return, so that a first or a lower count also becomes the base for
    // the next comparison.
    before.current = count
    if (!hasGrown) return
    setIsOn(true)
    const end = setTimeout(setIsOn, FLASH_MS, false)
    // Another knockout within the two seconds stops the old timer, which would otherwise cut the
    // new flash short.
    return () => clearTimeout(end)
  }, [count])
  return isOn
}

/** What lies on the player's own head, where heads are hunted. */
export function BountyTracker({ tournamentId, playerId }: { tournamentId: string; playerId: string }) {
  const { data: tournament } = useOnlineTournament(tournamentId)
  const { data: entries } = useOwnOnlineEntries(playerId)
  const entry = entries?.find((one) => one.tournament_id === tournamentId)
  const [isOpen, setIsOpen] = useState(false)
  // Has to stand above the early return, as hooks must run in the same order at each render; the
  // entry may still be undefined here.
  const isHit = useFlash(entry?.knockouts_count)
  if (tournament?.tournament_format !== 'pko' || !entry) return null
  const { bounty_value: current, bounty_collected: collected, knockouts_count: knockouts } = entry
  /** Half of a buy-in lies on each head at first. */
  const starting = Math.floor(tournament.buy_in / 2)
  // The gain shown in the panel is what exceeds the starting half: a buy-in of 501 starts at 250,
  // so a bounty of 375 shows +125, and one of 250 shows no gain.
  return (
    <Popover opened={isOpen} onChange={setIsOpen} width={260} position="bottom-end">
      <Popover.Target>
        <button
          type="button"
          className={`figures ${classes.pill}`}
          aria-label="Баунти PKO"
          onClick={() => setIsOpen(!isOpen)}
        >
          <Crosshair size={16} aria-hidden />
          {isHit ? <b>KO!</b> : `${formatNumber(current)}💎`}
          {knockouts > 0 && <small>({knockouts} KO)</small>}
        </button>
      </Popover.Target>
      <Popover.Dropdown className={classes.panel}>
        <h2>Баунти PKO</h2>
        <dl>
          <div>
            <dt>Ваш баунти:</dt>
            <dd>
              <Crown size={16} aria-hidden /> {formatNumber(current)} 💎
              {current > starting && <small>+{formatNumber(current - starting)} от КО</small>}
            </dd>
          </div>
          <div>
            <dt>Нокауты:</dt>
            <dd>{knockouts}</dd>
          </div>
          <div>
            <dt>Собрано:</dt>
            <dd>{formatNumber(collected)}💎</dd>
          </div>
        </dl>
        <footer>50% за КО, 50% на ваш баунти</footer>
      </Popover.Dropdown>
    </Popover>
  )
}
