import { Component, Fragment, type ReactNode, useEffect, useSyncExternalStore } from 'react'
import { dropBegun } from '@/ui/dialogs/left.ts'
import { AwayState, FailedState } from '@/ui/feedback/States.tsx'
import { isOnline, look, onConnection } from '../backend/connection.ts'
import { createLogger } from '../logger.ts'

const log = createLogger('App')

interface ScreenBoundaryProps {
  /** The address or the tab that is shown; another one gets its own try. */
  screen: string
  /** Centred in the whole window. */
  full?: boolean
  children: ReactNode
}

/** Of one page, which may stay open for an evening. */
const MOST_TRIES = 20

/**
 * A screen that failed to load or to draw leaves what is around it standing. Where a translator or another extension has moved its
 * words, React looks for them in vain; drawn anew, the screen has its own again.
 */
export class ScreenBoundary extends Component<ScreenBoundaryProps, { failedAt?: string; tries: number }> {
  state: { failedAt?: string; tries: number } = { tries: 0 }

  static getDerivedStateFromProps({ screen }: ScreenBoundaryProps, { failedAt }: { failedAt?: string }) {
    return failedAt && failedAt !== screen ? { failedAt: undefined } : null
  }

  componentDidCatch(error: Error) {
    log.error('screen failed:', error)
    dropBegun()
    const { tries } = this.state
    if (error.name === 'NotFoundError' && tries < MOST_TRIES) this.setState({ tries: tries + 1 })
    else this.setState({ failedAt: this.props.screen })
  }

  render() {
    const { failedAt, tries } = this.state
    return failedAt ? (
      <FailedScreen full={this.props.full} />
    ) : (
      <Fragment key={tries}>{this.props.children}</Fragment>
    )
  }
}

/** Loaded anew while nobody answers, the page would be gone altogether: it waits for the server. */
function FailedScreen({ full }: { full?: boolean }) {
  const isThere = useSyncExternalStore(onConnection, isOnline)
  useEffect(() => {
    look()
    return onConnection((isBack) => isBack && location.reload())
  }, [])
  if (!isThere) return <AwayState full={full} />
  return (
    <FailedState
      title="Экран не открылся"
      text="Проверьте подключение и загрузите страницу ещё раз. Сохранённое на месте."
      onRetry={async () => {
        await look()
        if (isOnline()) location.reload()
      }}
      full={full}
    />
  )
}
