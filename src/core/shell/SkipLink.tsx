import { useTranslation } from '../texts/texts.ts'
import classes from './SkipLink.module.css'

function goToContent() {
  const content = document.querySelector<HTMLElement>('main, h1')
  if (!content) return
  content.tabIndex = -1
  content.focus()
}

/** The keyboard's first stop on every page leads past its navigation; it is seen only there. */
export function SkipLink() {
  const { t } = useTranslation()
  return (
    <button type="button" className={classes.link} onClick={goToContent}>
      {t('nav.toContent')}
    </button>
  )
}
