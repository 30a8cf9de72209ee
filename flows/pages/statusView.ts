import type { Page } from 'playwright'
import { flattenItems } from '@/lib/trees'
import { buildEquipmentId } from '@/unit/devices/deviceIds'
import { groupDevicesByType } from '@/unit/devices/deviceTrees'
import type { DeviceTypeName } from '@/unit/devices/deviceTypes'
import { layOutDevices, REFRIGERATION_ROLES } from '../../simulator/plant/layOutDevices'
import type { DeviceRole } from '../../simulator/plant/models'
import type { SiteRecord } from '../../simulator/records'

/** The address of a device's status view, as a bookmark would hold it. */
export function statusRoute(site: SiteRecord, name: string) {
  const devices = site.units.flatMap((unit, host) => layOutDevices(unit, host, 1))
  const kind = kindOf(devices.find(({ record }) => record.name === name)?.role)
  const records = devices
    .filter(({ role }) => kindOf(role) === kind)
    .map(({ fields, record }) => ({ ...fields, name: record.name }))
  const node = flattenItems(groupDevicesByType(kind, records)).find((one) => one.name === name)
  if (!node) throw new Error(`The site has no device "${name}"`)
  return `/equipment/${buildEquipmentId(node.id, kind)}/status`
}

function kindOf(role: DeviceRole | undefined): DeviceTypeName {
  if (role === 'hvac' || role === 'meter') return role
  if (role === 'zone' || role === 'light') return 'lights'
  return role && REFRIGERATION_ROLES.includes(role) ? 'refrig' : 'misc'
}

export function statusView(page: Page, site: SiteRecord) {
  const box = page.getByTestId('device-status')
  const columns = box.getByTestId(/summary-column-\d/)
  const panels = box.locator('[data-testid$=summary-section] + div > :not(:empty)')
  return {
    box,
    /** The view of a device whose first reads have not ended. */
    reading: (name: string) => page.locator('[aria-busy=true]').and(box).filter({ hasText: name }),
    mainValue: box.getByTestId('currentValue'),
    warning: box.getByRole('alert').first(),
    updated: box.getByText(/^\d\d:\d\d:\d\d( [AP]M)?$/).first(),
    /** A state icon, mark or unloader, such as "Defrost: On". */
    icon: (name: string) => box.getByRole('img', { name, exact: true }),
    machine: (name: string) => box.getByRole('group', { name, exact: true }),
    sections: box.getByTestId('case-section'),
    rackTile: (name: string) => box.getByTestId('rack-device-tile').filter({ hasText: name }),

    /** Without a reload, as a link would; waits until the new view's first reads have ended. */
    async open(name: string) {
      await box.waitFor()
      const former = await box.elementHandle()
      await page.evaluate((route) => location.assign(`#${route}`), statusRoute(site, name))
      await former?.waitForElementState('hidden')
      await box.and(page.locator('[aria-busy=false]')).waitFor()
    },

    /** How far down each panel below the summary starts. */
    panelPlaces: () =>
      panels.evaluateAll((all) => all.map((panel) => panel.getBoundingClientRect().top)),

    /** Labels and values that end in an ellipsis, or reach beyond the window. */
    findCutTexts: () =>
      box.locator('[data-testid=status-row] > span, [data-testid$=Value]').evaluateAll((texts) =>
        texts
          .filter((text) => !text.closest('[role=group]'))
          .filter(
            (text) =>
              text.scrollWidth > text.clientWidth ||
              text.getBoundingClientRect().right > innerWidth,
          )
          .map((text) => text.textContent),
      ),

    /** The texts of the summary band, a line for each column that has any. */
    async summary() {
      const texts = await columns.allInnerTexts()
      return texts.map((text) => text.replace(/\s+/g, ' ').trim()).filter(Boolean)
    },
  }
}
