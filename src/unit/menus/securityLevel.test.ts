import { expect, it } from 'vitest'
import { siteForTest } from '../../../simulator/siteForTest'
import { twoUnitSite } from '../../../simulator/sites/smallSites'
import { holdBack, openPage } from '../../../testing/openPage'
import { SecurityMode } from '../wire/metadata'
import { setSiteSecurityLevel } from './securityLevel'

it('reaches a unit that keeps no session, after the login unit has ended its own', async () => {
  const site = await siteForTest(twoUnitSite({}, { security: 'compatible' }))
  const [main, annex] = site.units
  const user = await openPage().enter(main)
  const release = holdBack(annex, 'read_list')

  const choice = setSiteSecurityLevel(SecurityMode.ENFORCING, user)
  await expect.poll(() => main.record.security).toBe('enforcing')
  release()
  await choice
  expect(annex.record.security).toBe('enforcing')
})
