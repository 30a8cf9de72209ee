import { describe, expect, test } from 'vitest'
import en from '@/runtime/messages/en.json'
import { buildSideMenuGroups, type MenuSituation } from './sideMenu'
import { findSiteWarning } from './siteWarning'

describe('the side menu', () => {
  const screenFlags = {
    DeviceConfigurationWrite: true,
    AlarmManagementWrite: true,
    SCADAEdit: true,
    SystemConfigurationWrite: true,
    DeviceIntegration: true,
  }

  function tilesIn({ software = 'G09.001', ...changes }: Changes) {
    const [group] = buildSideMenuGroups({
      pathname: '/',
      units: [{ software }],
      user: { authtype: '255' },
      screenFlags,
      isExperimental: true,
      scadaStorageKind: 'xml',
      isOnAccessPoint: false,
      t: (key) => en[key as keyof typeof en],
      ...changes,
    })
    return group?.items ?? []
  }
  type Changes = Partial<MenuSituation> & { software?: string }
  const titlesIn = (changes: Changes) => tilesIn(changes).map(({ title }) => title)

  test.for<[Changes, string[]]>([
    [{ software: 'G03.095' }, ['Reports', 'Files', 'Graphic editor', 'System']],
    [{ software: 'G08.044' }, ['Graphic editor', 'System']],
    [{ software: 'G08.045', scadaStorageKind: 'azure' }, []],
    [{ software: 'G10.001' }, ['Graphic editor']],
    [{ scadaStorageKind: undefined, isExperimental: false }, ['Files', 'Graphic editor']],
    [{ user: { authtype: '256' } }, ['Configuration']],
    [{ user: { authtype: '257' } }, []],
    [{ user: null }, ['Configuration']],
  ])('%j lacks %j', ([changes, lacking]) => {
    const present = titlesIn(changes)
    expect(titlesIn({}).filter((title) => !present.includes(title))).toEqual(lacking)
  })

  test.for([
    ['/', ['Dashboard']],
    ['/equipment/refrig_1/status', ['Devices']],
    ['/info/site', []],
  ] as const)('on %s it marks %j', ([pathname, titles]) => {
    const active = tilesIn({ pathname }).filter((tile) => tile.active)
    expect(active.map(({ title }) => title)).toEqual(titles)
  })

  test('a tile says when it is read-only, and why it leads nowhere', () => {
    const tiles = tilesIn({
      screenFlags: { ...screenFlags, AlarmManagementWrite: false, DeviceIntegration: false },
      isOnAccessPoint: true,
    })
    expect(tiles.filter((tile) => tile.showBanner)).toMatchObject([
      { title: 'Alarms', bannerText: 'Read-only' },
    ])
    expect(tiles.filter((tile) => !tile.to)).toMatchObject([
      { title: 'Graphic editor', disabled: true, toolTipMessage: en.t3880 },
      { title: 'Device integration', disabled: true, toolTipMessage: en.t3213 },
    ])
  })
})

describe('the site warning', () => {
  const none = {
    multipleWarnings: false,
    publicIpInInternalUnit: false,
    privateIpInExternalUnit: false,
    macAddrSameForMasterSlaveUnits: false,
    connectedIpNotFound: false,
    latestOSVersionAvailable: false,
  }

  test.for([
    [{}, '', false, undefined],
    [{ latestOSVersionAvailable: true }, '', true, undefined],
    [{ privateIpInExternalUnit: true }, '', true, 't3296'],
    [{ privateIpInExternalUnit: true }, '0', false, 't3296'],
    [{ connectedIpNotFound: true, multipleWarnings: true }, '0', true, 't3310'],
  ] as const)('%j with the outside access "%s"', ([warnings, access, hasWarning, tooltipKey]) => {
    const site = { units: [{ unit_addr: '0', external_internet: access }], unreadNetworks: [] }
    expect(findSiteWarning(site, { ...none, ...warnings })).toEqual({ hasWarning, tooltipKey })
  })

  test('a unit that could not be read is enough', () => {
    const site = { units: [], unreadNetworks: [{ addr: '1', ip: '127.0.0.2' }] }
    expect(findSiteWarning(site, none).hasWarning).toBe(true)
  })
})
