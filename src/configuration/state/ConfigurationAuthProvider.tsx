/*
 * Hands one write access flag to the components below. The flag is copied into a memoised object,
 * so a fresh `access` object with the same flag leaves the context's value as it was.
 */
import { createContext, type PropsWithChildren, useMemo } from 'react'

interface ConfigurationAccess {
  writeAccess: boolean
}

/** Without a provider nothing may be written. */
export const ConfigurationAuthContext = createContext<ConfigurationAccess>({ writeAccess: false })

export function ConfigurationAuthProvider({
  access: { writeAccess },
  children,
}: PropsWithChildren<{ access: ConfigurationAccess }>) {
  const access = useMemo(() => ({ writeAccess }), [writeAccess])
  return <ConfigurationAuthContext value={access}>{children}</ConfigurationAuthContext>
}
