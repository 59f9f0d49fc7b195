/** Three rows of a list. */
const ENOUGH_PX = 200

/** What is found stands below its field. Where a phone's keyboard leaves no room for it, the field goes up. */
export function makeRoomBelow(field: HTMLElement) {
  const { height = innerHeight, offsetTop = 0 } = window.visualViewport ?? {}
  if (offsetTop + height - field.getBoundingClientRect().bottom < ENOUGH_PX)
    field.scrollIntoView({ block: 'start' })
}
