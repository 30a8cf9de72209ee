import type { ProxySettings } from '@/unit/wire/proxy'

export interface ProxyUser {
  mail?: string
  company?: string
  permissionSet?: string[]
}

const TIME_LIMIT_MS = 5000

/** Asks the cloud proxy's user service, given as host and path, whose token this is. */
export async function fetchProxyUser(
  { companyGuid, token }: ProxySettings,
  serviceAddress: string,
): Promise<ProxyUser> {
  // It comes from the page's address and goes into the path of a request that carries the token.
  if (!companyGuid || !/^[a-z\d-]+$/i.test(companyGuid)) throw new Error('Invalid company id')

  const response = await fetch(`https://${serviceAddress}/tenants/${companyGuid}/users/me`, {
    mode: 'cors',
    headers: { accept: 'application/json', authorization: `Bearer ${token}` },
    signal: AbortSignal.timeout(TIME_LIMIT_MS),
  })
  if (!response.ok) throw new Error(`HTTP ${response.status}`)
  const { email, company, permissions } = await response.json()
  return { mail: email, company: company || 'Veltrona', permissionSet: permissions }
}
