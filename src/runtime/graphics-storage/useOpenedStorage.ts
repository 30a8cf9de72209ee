import { useEffect, useEffectEvent, useState } from 'react'
import type { AzureConfig } from '@/unit/graphics/storage/AzureConnector'
import type * as StorageCode from '@/unit/graphics/storage/openStorage'
import type { ViewStorage } from '@/unit/graphics/storage/ViewStorage'
import type { LoginUser } from '@/unit/session/user'
import { isSessionLost } from '@/unit/wire/xmlError'
import { useLostSessionLogout } from '../session/lostSession'

interface Opened {
  storage?: ViewStorage
  error?: Error
  /** After an error: reads again. */
  retry?: () => void
}

type Open = (code: typeof StorageCode, key: string, user: LoginUser) => Promise<ViewStorage>

export function useAzureStorage(
  key: string | undefined,
  config: AzureConfig & { user: LoginUser | null },
) {
  return useOpenedStorage(key, config.user, (code, key) => code.openAzureStorage(key, config))
}

export function useXmlStorage(
  key: string | undefined,
  { user, url }: { user: LoginUser | null; url: string },
) {
  return useOpenedStorage(key, user, (code, key, user) => code.openXmlStorage(key, { user, url }))
}

/** Opens anew for each key and each login, and never gives what it opened for another. */
function useOpenedStorage(key: string | undefined, user: LoginUser | null, open: Open): Opened {
  const [opened, setOpened] = useState<Opened & { key: string; user: LoginUser }>()
  const [attempt, setAttempt] = useState(0)
  const openStorage = useEffectEvent(open)
  const logOut = useLostSessionLogout()
  const onSessionLost = useEffectEvent(() => logOut())

  useEffect(() => {
    if (!key || !user) return
    let isCurrent = true
    const load = async (): Promise<Opened> => {
      // This hook is part of the first load; the storage's code is not.
      const code = await import('@/unit/graphics/storage/openStorage')
      return isCurrent ? { storage: await openStorage(code, key, user) } : {}
    }
    void load()
      .catch((error: Error): Opened => ({ error }))
      .then(({ storage, error }) => {
        if (!isCurrent) return
        if (storage) storage.onSessionLost = () => isCurrent && onSessionLost()
        const retry = error && (() => setAttempt(attempt + 1))
        setOpened({ key, user, storage, error, retry })
        if (isSessionLost(error)) onSessionLost()
      })
    return () => {
      isCurrent = false
      setOpened(undefined)
    }
  }, [key, user, attempt])

  return opened && opened.key === key && opened.user === user ? opened : {}
}
