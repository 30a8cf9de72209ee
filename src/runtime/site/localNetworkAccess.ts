import { useEffect, useState } from 'react'

// Some browsers ask before a page from the internet may reach devices on the user's own network.

/** Whether the user has forbidden that. False until the browser has said so. */
export function useLocalNetworkDenied() {
  const [isDenied, setDenied] = useState(false)
  useEffect(() => void isLocalNetworkDenied().then(setDenied), [])
  return isDenied
}

/** The first browsers that asked know the second name only. */
const PERMISSIONS = ['local-network', 'local-network-access']

async function isLocalNetworkDenied() {
  for (const name of PERMISSIONS) {
    try {
      const { state } = await navigator.permissions.query({ name: name as PermissionName })
      return state === 'denied'
    } catch {
      // A browser that does not know a permission by this name.
    }
  }
  return false
}

const LOCAL_IPV4 =
  /^(0|10|127|100\.(6[4-9]|[7-9]\d|1[01]\d|12[0-7])|169\.254|172\.(1[6-9]|2\d|3[01])|192\.168)\./

/**
 * As browsers count it: not only the private addresses, but also this computer's own, those that a
 * device gives itself, and those that mobile networks and VPNs share.
 */
export function isLocalIpv4(host: string) {
  return LOCAL_IPV4.test(host)
}
