import type { SiteRecord } from '../records'

type Share = (site: SiteRecord) => void

const shares: Share[] = []

/** Lets a topic put what its screens need into the supermarket, from its own file. */
export function addToSupermarket(share: Share) {
  shares.push(share)
}

export function withShares(site: SiteRecord) {
  for (const share of shares) share(site)
  return site
}
