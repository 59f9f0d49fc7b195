/*
 * Catches an error thrown while its children load or are drawn, logs it and shows a message with a
 * reload button instead. The state remembers the path of the failure rather than a mere flag, so
 * that going elsewhere clears it.
 */
import { Component, type ReactNode } from 'react'
import { createLogger } from '@/core/logger.ts'
import { FailedState } from '@/ui/States.tsx'

const log = createLogger('App')

interface ScreenBoundaryProps {
  path: string
  children: ReactNode
}

/** A screen that failed to load or to draw leaves the rest of the application standing. */
export class ScreenBoundary extends Component<ScreenBoundaryProps, { failedAt?: string }> {
  state: { failedAt?: string } = {}

  static getDerivedStateFromProps({ path }: ScreenBoundaryProps, { failedAt }: { failedAt?: string }) {
    // After a failure at /map, a move to /blog clears the state and draws the children again.
    // While the path stays /map the message stays, too.
    return failedAt && failedAt !== path ? { failedAt: undefined } : null
  }

  componentDidCatch(error: Error) {
    log.error('screen failed:', error)
    this.setState({ failedAt: this.props.path })
  }

  render() {
    if (!this.state.failedAt) return this.props.children
    return (
      <FailedState
        title="Экран не открылся"
        text="Проверьте подключение и загрузите страницу ещё раз. Сохранённое на месте."
        onRetry={() => location.reload()}
        full
      />
    )
  }
}
