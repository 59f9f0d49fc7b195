import { useEffect, useRef } from 'react'
import { useLocation, useNavigationType } from 'react-router'
import { useTranslation } from '../texts/texts.ts'
import classes from './SkipLink.module.css'

/** A part without a box of its own takes no focus. */
const findContent = () =>
  [...document.querySelectorAll<HTMLElement>('main, h1')].find((part) => part.getClientRects().length)

function goToContent(options?: FocusOptions) {
  const content = findContent()
  if (!content) return
  content.tabIndex = -1
  content.focus(options)
}

/** Where the focus is when a page was opened: on the way to it, or on something that went with the last one. */
function isBeforeContent() {
  const { activeElement: at, body } = document
  if (!at || at === body || !at.getClientRects().length) return true
  return Boolean(at.closest('nav')) && !findContent()?.contains(at)
}

/**
 * The keyboard's first stop on every page leads past its navigation; it is seen only there. Whoever has chosen
 * something in the navigation is past it.
 */
export function SkipLink() {
  const { t } = useTranslation()
  const { key } = useLocation()
  const isOpened = useNavigationType() === 'PUSH'
  const last = useRef(key)
  useEffect(() => {
    if (key !== last.current && isOpened && isBeforeContent()) goToContent({ preventScroll: true })
    last.current = key
  }, [key, isOpened])
  return (
    <button type="button" className={classes.link} onClick={() => goToContent()}>
      {t('nav.toContent')}
    </button>
  )
}
