import { Component, type ComponentType, type MouseEvent, type ReactNode } from 'react'
import { ContentError, type ContentErrorProps } from './ContentError'
import { MissingPiece } from './lazyPiece'

interface ErrorBoundaryProps {
  FallbackComponent?: ComponentType<Pick<ContentErrorProps, 'stack' | 'onRetryClick'>>
  /** When it changes, the children are given another try. */
  resetKey?: unknown
  onError?: () => void
  children?: ReactNode
}

export class ErrorBoundary extends Component<ErrorBoundaryProps, { error?: Error }> {
  override state: { error?: Error } = {}
  /** What the last Retry has asked for. */
  private retried?: MissingPiece['forget']

  static getDerivedStateFromError(thrown: unknown) {
    return { error: thrown instanceof Error ? thrown : new Error(String(thrown)) }
  }

  override componentDidCatch(error: unknown) {
    if (error instanceof MissingPiece) error.forget()
    this.props.onError?.()
  }

  override componentDidUpdate({ resetKey }: ErrorBoundaryProps, { error }: { error?: Error }) {
    if (resetKey === this.props.resetKey) return
    this.retried = undefined
    if (error) this.setState({ error: undefined })
  }

  retry = (event: MouseEvent) => {
    event.preventDefault()
    const { error } = this.state
    this.setState({ error: undefined })
    // A reload ends the login. It is needed where the browser keeps a failure, or a new release has
    // other files, and so comes second.
    const isFirstTry = error instanceof MissingPiece && error.forget !== this.retried
    if (isFirstTry) this.retried = error.forget
    else location.reload()
  }

  override render() {
    const { FallbackComponent = ContentError, children } = this.props
    const { error } = this.state
    return error ? <FallbackComponent stack={error.stack} onRetryClick={this.retry} /> : children
  }
}
