import type { Middleware, SWRConfiguration } from 'swr'

export type RequestOptions<Data = unknown> = SWRConfiguration<Data> & {
  /**
   * Hands the fetcher its key list with a trailing `true`: the order to mark its commands as
   * background polls, which do not keep the unit's session alive.
   */
  skipSessionUpdate?: boolean
}

export const skipSessionUpdateMiddleware: Middleware = (useNext) =>
  function useSkipSessionUpdate(key, fetcher, config) {
    const isBackground = 'skipSessionUpdate' in config && config.skipSessionUpdate
    return useNext(
      key,
      fetcher && isBackground ? (keys: unknown) => fetcher([keys, true].flat()) : fetcher,
      config,
    )
  }
