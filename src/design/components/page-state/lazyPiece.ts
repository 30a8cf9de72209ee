import { type ComponentType, createElement, use } from 'react'

/** Its code did not arrive. An `ErrorBoundary` has it forgotten, so that it can be tried again. */
export class MissingPiece extends Error {
  constructor(
    cause: unknown,
    readonly forget: () => void,
  ) {
    super(String(cause), { cause })
  }
}

/**
 * A component whose code is loaded on first use. React's own `lazy` keeps a failure for good, but a
 * unit that serves the pages is away at each restart: once a failure was shown, the next use asks again.
 */
export function lazyPiece<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  let code: ReturnType<typeof load> | undefined
  const forget = () => {
    code = undefined
  }
  return function LazyPiece(props: Props) {
    code ??= load().catch((cause) => {
      throw new MissingPiece(cause, forget)
    })
    return createElement(use(code), props)
  }
}
