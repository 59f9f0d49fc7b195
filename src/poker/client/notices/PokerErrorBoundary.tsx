/*
 * Keeps an error thrown while the children render from taking down the page around them. React
 * first turns the error into state, which swaps the children for an error card, and then reports
 * it for logging. The button on the card clears the state, so the children are mounted anew.
 */
import { Button, Code } from '@mantine/core'
import { AlertTriangle, RefreshCw } from 'lucide-react'
import { Component, type ErrorInfo, type ReactNode } from 'react'
import { createLogger } from '@/core/logger.ts'
import classes from './PokerErrorBoundary.module.css'

const log = createLogger('PokerErrorBoundary')

/** A table that can't be drawn says so, and can be built again; the hand goes on without it. */
export class PokerErrorBoundary extends Component<{ children: ReactNode }, { error: Error | null }> {
  state: { error: Error | null } = { error: null }

  /**
   * Runs during rendering, so it may only return the new state; side effects such as logging
   * belong in `componentDidCatch`.
   */
  static getDerivedStateFromError(error: Error) {
    return { error }
  }

  componentDidCatch(error: Error, { componentStack }: ErrorInfo) {
    log.error('Error caught:', error)
    log.debug('Stack trace:', componentStack)
  }

  render() {
    const { error } = this.state
    // After a retry the children render again; if they throw once more, the card returns.
    if (!error) return this.props.children
    return (
      <div className={classes.failed} role="alert">
        <div>
          <AlertTriangle size={32} aria-hidden />
          <h1>Произошла ошибка</h1>
          <p>Что-то пошло не так при загрузке покерного стола. Попробуйте перезагрузить страницу.</p>
          <details>
            <summary>Технические детали</summary>
            <Code block>{error.message}</Code>
          </details>
          <Button
            color="live"
            leftSection={<RefreshCw size={18} aria-hidden />}
            onClick={() => this.setState({ error: null })}
          >
            Повторить
          </Button>
        </div>
      </div>
    )
  }
}
