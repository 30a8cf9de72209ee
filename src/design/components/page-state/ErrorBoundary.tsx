import { Component, type ComponentType, type MouseEvent, type ReactNode } from 'react'
import { ContentError, type ContentErrorProps } from './ContentError'

interface ErrorBoundaryProps {
  FallbackComponent?: ComponentType<Pick<ContentErrorProps, 'stack' | 'onRetryClick'>>
  /** When it changes, the children are given another try. */
  resetKey?: unknown
  onError?: () => void
  children?: ReactNode
}

export class ErrorBoundary extends Component<ErrorBoundaryProps, { error?: Error }> {
  override state: { error?: Error } = {}

  static getDerivedStateFromError(thrown: unknown) {
    return { error: thrown instanceof Error ? thrown : new Error(String(thrown)) }
  }

  override componentDidCatch() {
    this.props.onError?.()
  }

  override componentDidUpdate({ resetKey }: ErrorBoundaryProps, { error }: { error?: Error }) {
    if (error && resetKey !== this.props.resetKey) this.setState({ error: undefined })
  }

  retry = (event: MouseEvent) => {
    event.preventDefault()
    this.setState({ error: undefined })
    location.reload()
  }

  override render() {
    const { FallbackComponent = ContentError, children } = this.props
    const { error } = this.state
    return error ? <FallbackComponent stack={error.stack} onRetryClick={this.retry} /> : children
  }
}
