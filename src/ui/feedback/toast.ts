import { notifications, notificationsStore } from '@mantine/notifications'
import { createElement, type ReactElement } from 'react'
import { screens } from '../theme/screens.ts'
import { type ToastOffer, ToastText } from './ToastText.tsx'
import { noteDeed, openWay } from './undo.ts'

/** Time to see that it was a mistake. */
const OFFER_MS = 9000

let count = 0

const MOST_SHOWN = 3

const offerOf = (message: unknown) =>
  typeof message === 'object' ? (message as ReactElement<{ offer?: ToastOffer }>).props.offer : undefined

/** It came of what was just done here, and not by itself. */
const isOfDeed = (offer: ToastOffer) => offer.isUndo !== undefined

/**
 * A toast that had to wait would appear long after what it tells of, so the oldest makes room; refusals are the last to
 * go, unless they are said again. Of the same words, repeated for one person after another, only the latest stay, and so does
 * only the latest offer.
 * A phone has room for one toast: more would cover the list in which the next thing is to be done. But a slip is noticed a
 * moment later: its way back gives way to the next deed's alone, neither to what offers nothing nor to news.
 */
function makeRoom(title: string, words: string, offer?: ToastOffer) {
  const isPhone = matchMedia(screens.phone).matches
  notifications.updateState(notificationsStore, (shown) => {
    const others = shown.filter(({ id, color, title: other, message, autoClose }) => {
      if (id?.startsWith(words)) return false
      if (color === 'danger' || autoClose === false) return true
      const offered = offerOf(message)
      if (offered) return !offer || (isOfDeed(offered) && !isOfDeed(offer))
      return !isPhone && (other ?? message) !== title
    })
    if (others.length < MOST_SHOWN) return others
    // What waits for an answer has to stay.
    const passing = others.filter(({ autoClose }) => autoClose !== false)
    const spare = passing.filter(({ color }) => color !== 'danger')
    const leaving = spare.find(({ message }) => !offerOf(message)) ?? spare[0] ?? passing[0]
    return others.filter((one) => one !== leaving)
  })
}

const show = (color: string, closeAfter: number) => (title: string, text?: string, offer?: ToastOffer) => {
  // What can be taken back is something else each time.
  const words = `${offer?.isUndo ? ++count : title} ${text}\n`
  makeRoom(title, words, offer)
  const id = `${words}${++count}`
  const closeMs = offer ? (offer.openMs ?? OFFER_MS) : closeAfter
  const accept = () => {
    // Its button can still be pressed while it fades.
    if (!endOffer()) return
    notifications.hide(id)
    offer?.accept()
  }
  const endOffer = offer ? openWay(accept, offer.isUndo) : () => false
  // They wait while the pointer is on them, but it may rest where they appear, on its way to what they cover.
  setTimeout(() => {
    endOffer()
    notifications.hide(id)
  }, 2 * closeMs)
  notifications.show({
    id,
    color,
    autoClose: closeMs,
    withBorder: true,
    onClose: endOffer,
    ...(offer
      ? { message: createElement(ToastText, { title, text, offer: { ...offer, accept } }) }
      : text
        ? { title, message: text }
        : { message: title }),
  })
  return () => {
    notifications.hide(id)
  }
}

/** Short words about what just happened. Refusals stay longer: they are to be read. Each answers how to hide it again. */
export const toast = {
  success: show('live', 3000),
  info: show('gray', 4000),
  warning: show('warning', 6000),
  error: show('danger', 8000),
}

/** On a quick line its answer is there before anybody has seen what the last deed said. */
const SLOW_MS = 200

/**
 * At the press of something that can perhaps be taken back: see `noteDeed` of `undo.ts`. Until it is answered nobody may take the
 * button of the deed before for its own.
 */
export function beginDeed(...place: Parameters<typeof noteDeed>) {
  const deed = noteDeed(...place)
  setTimeout(() => {
    if (!deed.isOnItsWay()) return
    notifications.updateState(notificationsStore, (shown) =>
      shown.filter(({ message }) => !offerOf(message)?.isUndo),
    )
  }, SLOW_MS)
  return deed
}
