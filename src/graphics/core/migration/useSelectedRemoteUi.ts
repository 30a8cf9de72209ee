import { usePoll } from '@/runtime/request-cache/usePoll'
import { readSelectedRemoteUi } from '@/unit/graphics/migration/remoteUi'

/** A value of `RemoteUiKind`; null until it is known, and when the unit does not tell. */
export function useSelectedRemoteUi(url: string | undefined): string | null {
  const key = url ? (['selected remote ui', url] as const) : null
  return usePoll(key, ([, url]) => readSelectedRemoteUi(url)).data ?? null
}
