/*
 * Looks up an emblem and a seal by their ids and draws the seal over the emblem, with the family's
 * name beside them if it is given and wanted.
 */
import classes from './ClanEmblem.module.css'
import { CLAN_EMBLEM_IMAGES, CLAN_SEALS } from './family.ts'

interface ClanEmblemProps {
  emblemId: number
  sealId: number
  clanName?: string
  size?: 'sm' | 'md' | 'lg' | 'xl'
  showName?: boolean
  className?: string
}

/** A family's emblem, with its seal at the corner. */
export function ClanEmblem(props: ClanEmblemProps) {
  const { emblemId, sealId, clanName, size = 'md', showName = true, className = '' } = props
  const emblem = CLAN_EMBLEM_IMAGES.find(({ id }) => id === emblemId)
  const seal = CLAN_SEALS.find(({ id }) => id === sealId)
  // Without a known emblem nothing is drawn, not even the name; an unknown seal is merely left
  // off.
  if (!emblem) return null
  return (
    <span className={`${classes.emblem} ${className}`} data-size={size}>
      <span className={classes.pictures}>
        <img src={emblem.picture} alt={`Герб: ${emblem.name}`} />
        {seal && <img className={classes.seal} src={seal.picture} alt="" title={seal.name} />}
      </span>
      {showName && clanName && <b>{clanName}</b>}
    </span>
  )
}
