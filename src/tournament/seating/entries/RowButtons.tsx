/*
 * Draws the actions of one entry as buttons. For each place `findOffer` looks up what can be done
 * there now: the offer supplies the label, sign and tone, and its action is what `act` receives. A
 * place without an offer is drawn from its own description and disabled, so the row keeps its
 * shape.
 */
import { UnstyledButton } from '@mantine/core'
import { Fragment } from 'react'
import { useScreen } from '@/ui/theme/use-screen.ts'
import type { Entry } from '../queries.ts'
import classes from './RowButtons.module.css'
import { type EntryAction, findOffer, type RowAction, say } from './row-actions.ts'

export type ActOnEntry = (entry: Entry, action: EntryAction) => void

interface RowButtonsProps {
  entry: Entry
  rowActions: RowAction[]
  /** Tells those who hear a button whom it concerns. */
  nameId: string
  act: ActOnEntry
}

/** What is done to a player, in his row: each button in the same place in every row, whatever is sold right now. */
export function RowButtons({ entry, rowActions, nameId, act }: RowButtonsProps) {
  const isPhone = useScreen('phone')
  // A phone drops the places that have no `phoneSign`. The test is against undefined, so an empty
  // sign keeps its place, and its icon is shown because there are no words to replace it.
  const places = isPhone ? rowActions.filter(({ phoneSign }) => phoneSign !== undefined) : rowActions
  return places.map((place) => {
    const offer = findOffer(entry, place)
    const { action, label, icon: Icon, tone, sign, phoneSign, lead, staysPale } = offer ?? place
    const words = isPhone ? phoneSign : say(sign, entry)
    return (
      <Fragment key={place.action}>
        {lead && !isPhone && <span className={classes.lead}>{say(lead, entry)}</span>}
        <UnstyledButton
          className={classes.button}
          data-tone={tone}
          data-undo={place.action.startsWith('undo') || undefined}
          data-pale={staysPale}
          data-taken={(offer && offer !== place) || undefined}
          title={label}
          aria-label={label}
          aria-describedby={nameId}
          disabled={!offer}
          onClick={() => act(entry, action)}
        >
          {Icon && !(isPhone && words) && <Icon size={18} aria-hidden />}
          {words && <span>{words}</span>}
        </UnstyledButton>
      </Fragment>
    )
  })
}
