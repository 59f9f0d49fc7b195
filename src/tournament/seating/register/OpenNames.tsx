/*
 * Enters typed people in the background and lists those about whom the director has to decide.
 * useEntering notes each person in panel.underway, looks him up if need be and writes; a failure
 * with a reason becomes a row in panel.openNames. OpenNames shows these rows. Answering or
 * repeating takes the row out and sends its line through onEnter, to the start of the same path;
 * the other buttons hand the text back to the field or drop it.
 */
import { ActionIcon, Box, Button } from '@mantine/core'
import { X } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { randomId } from '@/core/random-id.ts'
import { useWriter } from '@/core/writing/use-write.ts'
import { Refused } from '@/core/writing/write.ts'
import { askWho } from '@/player/search/recognition.ts'
import { WhoIsIt } from '@/player/search/WhoIsIt.tsx'
import { whenAtRest } from '@/ui/dialogs/hands.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { StillRowList } from '@/ui/lists/StillRowList.tsx'
import type { EntryPanel } from '../use-entry-panel.tsx'
import { describeOutcome } from './NamedOutcome.tsx'
import { IS_IN } from './register-actions.ts'
import { canEnter, lookUp, OUTCOME_TEXTS } from './register-form.ts'
import type { NamedEntry, OpenName, Place } from './registration-lists.ts'
import { writePerson } from './typed-people.ts'

const labelOf = ({ name, phone = '' }: NamedEntry) => name || phone

const UNHEARD = 'Страница открылась заново раньше, чем пришёл ответ'

/**
 * Enters whoever was typed while the next one is being typed. About whom there is a question, or no answer, waits in `OpenNames`:
 * nothing comes back into a field that somebody may be writing in.
 */
export function useEntering(panel: EntryPanel) {
  const write = useWriter()
  const { actions, settings, setOpenNames, underway } = panel
  // A ref and not state: a write may end after the component has gone, and has to see the present
  // value.
  const isClosed = useRef(false)
  useEffect(() => {
    // Strict mode in React runs the cleanup and then the effect again on the same ref; without
    // this line it would stay true.
    isClosed.current = false
    return () => {
      isClosed.current = true
    }
  }, [])
  return async (typed: NamedEntry, place: Place) => {
    // The reason is set beforehand, because after a reload no code of this call is left to add it.
    const unheard = { id: randomId(), line: typed, place, reason: UNHEARD }
    underway.add(unheard)
    // Declared outside settle, so that showFailure sees the line as the search left it and not as
    // it was typed.
    let line = typed
    const failed = `${settings.texts.registerPlayerByName.failed}: ${labelOf(typed)}`
    async function settle() {
      // If lookUp finds nothing to say, the line stays 'sought', which canEnter lets through.
      if (typed.outcome === 'sought') line = (await lookUp(typed, panel)) ?? typed
      if (canEnter(line)) return line
      throw new Refused(line.outcome === 'asked' ? askWho(line.found) : OUTCOME_TEXTS[line.outcome])
    }
    await write({
      send: () => actions.enterByName(settle(), place),
      isUndoable: true,
      done: (message) => message,
      failed,
      async showFailure(reason) {
        if (!reason) return
        // Once the component is gone a new row may go unseen, so a toast tells of it too.
        if (isClosed.current) toast.error(failed, reason)
        await whenAtRest()
        // With this outcome canEnter says no and the reason below is left out. The row then offers
        // «Это другой человек» instead of a repeat that would be refused again.
        if (reason === IS_IN) line = { ...line, outcome: 'already registered' }
        // A reason marks a line that could be entered but failed: it can be sent again as it is.
        // Without one the outcome is a question to the director.
        const open = { id: randomId(), line, place, reason: canEnter(line) ? reason : undefined }
        // Several people may be under way at once, so the row is added to the latest list and not
        // to the one this call began with.
        setOpenNames((others) => [...others, open])
      },
    })
    underway.delete(unheard)
  }
}

/** The line once the director has said who it is, be it somebody new. */
export function answered(line: NamedEntry, id: string): NamedEntry {
  // An id that is not among those found, such as the fresh one from «Это другой человек», gives no
  // player: the line becomes a 'new player' under that id. Neither outcome is 'sought', so the
  // answer is not looked up and questioned again.
  const player = line.found.find((player) => player.id === id) ?? null
  return { ...line, player_id: id, player, outcome: player ? 'known player' : 'new player' }
}

interface OpenNamesProps {
  panel: EntryPanel
  /** What `useEntering` gives. */
  onEnter: (line: NamedEntry, place: Place) => void
  /** Takes a number that nobody has back into the field, where its name can be written. */
  onWrite: (text: string) => void
}

/** Whom the director has to say something about, whenever he likes. One press answers. */
export function OpenNames(props: OpenNamesProps) {
  const { panel, onEnter } = props
  const lost = panel.openNames.filter(({ reason }) => reason)
  const enterAgain = (again: OpenName[]) => {
    // Taken out before they are sent: whoever fails again comes back as a new row with a new id.
    panel.setOpenNames((all) => all.filter((open) => !again.includes(open)))
    // 'sought' has them looked up afresh, since the players or entries may have changed since the
    // first try. The place stays as it was chosen then.
    for (const { line, place } of again) onEnter({ ...line, outcome: 'sought' }, place)
  }
  return (
    <Box aria-live="polite" mb={panel.openNames.length ? 'md' : undefined}>
      <StillRowList rows={panel.openNames}>
        {(open, hasLeft) => (
          <OpenRow
            key={open.id}
            {...props}
            open={open}
            hasLeft={hasLeft}
            onAgain={() => enterAgain([open])}
          />
        )}
      </StillRowList>
      {lost.length > 1 && (
        <Button variant="default" fullWidth mt="xs" onClick={() => enterAgain(lost)}>
          Повторить всех ({lost.length})
        </Button>
      )}
    </Box>
  )
}

interface OpenRowProps extends OpenNamesProps {
  open: OpenName
  hasLeft: boolean
  onAgain: () => void
}

function OpenRow({ open, hasLeft, panel, onEnter, onWrite, onAgain }: OpenRowProps) {
  const { line, place, reason } = open
  const typed = writePerson(line)
  const drop = () => panel.setOpenNames((all) => all.filter(({ id }) => id !== open.id))
  const enterAs = (line: NamedEntry) => {
    drop()
    onEnter(line, place)
  }
  const write = () => {
    drop()
    onWrite(typed)
  }
  // The reason is looked at before the outcome: a line that has one needs only another try,
  // whatever was found about it.
  return (
    <Row
      hasLeft={hasLeft}
      title={typed}
      caption={reason ?? describeOutcome(line)}
      hasLongActions
      actions={
        <>
          {reason ? (
            <Button variant="default" onClick={onAgain}>
              Повторить
            </Button>
          ) : line.outcome === 'nameless' ? (
            <Button variant="default" onClick={write}>
              Дописать имя
            </Button>
          ) : line.outcome === 'already registered' ? (
            <Button variant="default" onClick={() => enterAs(answered(line, randomId()))}>
              Это другой человек
            </Button>
          ) : (
            <WhoIsIt
              name={line.name}
              found={line.found}
              known={line.player}
              onChoose={(id) => enterAs(answered(line, id))}
            />
          )}
          <ActionIcon aria-label={`Не записывать: ${typed}`} onClick={drop}>
            <X size={20} />
          </ActionIcon>
        </>
      }
    />
  )
}
