import { onTestFinished } from 'vitest'
import type { SiteRecord } from './records'
import { type SiteOptions, startSite } from './startSite'

/** A site that stops when the running test ends. */
export async function siteForTest(record: SiteRecord, options?: SiteOptions) {
  const site = await startSite(record, options)
  onTestFinished(site.stop)
  return site
}
