import type { UnitRecord } from './unitRecord'

/** What answers tell of the site, whoever has asked for them. */
export interface SiteWatch {
  /** Who answers where a session was renewed: the unit, or another at its address. */
  renewed(unit: UnitRecord): void
  /** Another store's unit answers at the login unit's address. */
  otherStore(): void
}

const NOBODY: SiteWatch = { renewed() {}, otherStore() {} }

export let tellSite = NOBODY

/** Gives the call that ends it. */
export function watchSite(watch: SiteWatch): () => void {
  tellSite = watch
  return () => {
    tellSite = NOBODY
  }
}
