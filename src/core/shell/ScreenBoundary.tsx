import { Component, type ReactNode } from 'react'
import { FailedState } from '@/ui/feedback/States.tsx'
import { createLogger } from '../logger.ts'

const log = createLogger('App')

interface ScreenBoundaryProps {
  /** The address or the tab that is shown; another one gets its own try. */
  screen: string
  /** Centred in the whole window. */
  full?: boolean
  children: ReactNode
}

/** A screen that failed to load or to draw leaves what is around it standing. */
export class ScreenBoundary extends Component<ScreenBoundaryProps, { failedAt?: string }> {
  state: { failedAt?: string } = {}

  static getDerivedStateFromProps({ screen }: ScreenBoundaryProps, { failedAt }: { failedAt?: string }) {
    return failedAt && failedAt !== screen ? { failedAt: undefined } : null
  }

  componentDidCatch(error: Error) {
    log.error('screen failed:', error)
    this.setState({ failedAt: this.props.screen })
  }

  render() {
    if (!this.state.failedAt) return this.props.children
    return (
      <FailedState
        title="Экран не открылся"
        text="Проверьте подключение и загрузите страницу ещё раз. Сохранённое на месте."
        onRetry={() => location.reload()}
        full={this.props.full}
      />
    )
  }
}
