import { useEffect, useState } from 'react'
import { isTyping } from './hands.ts'

/** The field in which somebody types, if there is one. */
const findTypedIn = () => (isTyping() ? document.activeElement : null)

/**
 * A dialog that comes while somebody types elsewhere leaves him the focus, and what he types, until Tab leads into it. Gives what the
 * kit's dialogs take.
 */
export function useTakesFocus(opened: boolean) {
  const [state, setState] = useState(() => ({ opened, typedIn: opened ? findTypedIn() : null }))
  if (opened !== state.opened) setState({ opened, typedIn: opened ? findTypedIn() : null })
  const { typedIn } = state
  useEffect(() => {
    if (!typedIn) return
    const comeIn = (event: KeyboardEvent) => {
      if (event.key !== 'Tab' || document.activeElement !== typedIn) return
      event.preventDefault()
      setState({ opened: true, typedIn: null })
    }
    window.addEventListener('keydown', comeIn, true)
    return () => window.removeEventListener('keydown', comeIn, true)
  }, [typedIn])
  return { trapFocus: !typedIn }
}
