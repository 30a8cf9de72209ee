import { matchPath } from 'react-router'
import { expect, test } from 'vitest'
import builtInFlags from '@/runtime/flags/feature-flags.json'
import { createLocalFeatureRepository, type FlagMap } from '@/runtime/flags/flagClient'
import { findRoute } from '@/runtime/routing/GuardedSwitch'
import { PRIVATE_ROUTES } from './privateRoutes'
import { isAllowed, type PageSituation } from './routeEntry'

type Changes = Partial<PageSituation> & { software?: string; flags?: FlagMap }

function visit(address: string, { software = 'G09.000.141', flags, ...changes }: Changes = {}) {
  const { pathname, search } = new URL(address, 'http://host.test')
  const allFlags = { ...builtInFlags, ...flags }
  const situation = {
    pathname,
    search,
    units: [{ unit_addr: '0', software }],
    client: createLocalFeatureRepository(allFlags),
    screenFlags: allFlags,
    isExperimental: false,
    scadaStorageKind: 'azure',
    isOnAccessPoint: false,
    ...changes,
  }
  const route = findRoute(
    PRIVATE_ROUTES.map((entry) => ({ ...entry, guard: () => isAllowed(entry, situation) })),
    pathname,
  )
  const params = matchPath({ path: route?.path ?? '', end: false }, pathname)?.params ?? {}
  const page = { alarmCount: 0, t: String, params, ...situation }
  const tabs = route?.tabs?.(page) ?? []
  return {
    screen: route?.isRedirect?.(page) ? 'sent home' : route?.screen,
    tabs,
    /** Such as "*t42 /a", where the star marks the active tab. */
    tabTexts: tabs.map(({ active, title, to = '' }) => `${active ? '*' : ''}${title} ${to}`.trim()),
    back: route?.backTarget?.(page),
  }
}

const G03 = { software: 'G03.095' }
const G08 = { software: 'G08.091' }
const LOCAL_EDIT = '/graphic-editor/local/edit/7'

test.each<[string, Changes, string]>([
  ['/', {}, 'HomePage'],
  ['/nowhere', {}, 'FeatureFallback'],
  ['/alarms/acked', {}, 'AlarmsPage'],
  ['/alarms/acked', { flags: { AlarmManagement: false } }, 'FeatureFallback'],
  ['/equipment', { flags: { Equipment: false } }, 'FeatureFallback'],
  ['/equipment/refrig_1/status', { flags: { Equipment: false } }, 'EquipmentItemPage'],
  ['/information/privacy', {}, 'InformationPage'],
  ['/info', {}, 'FeatureFallback'],
  ['/reports', G03, 'FeatureFallback'],
  ['/system', G03, 'FeatureFallback'],
  ['/cleared-alarms', G03, 'FeatureFallback'],
  ['/haccp', G03, 'FeatureFallback'],
  ['/reports', { ...G08, flags: { Reports: false } }, 'FeatureFallback'],
  ['/system/database', { ...G08, flags: { Reports: false } }, 'SystemPage'],
  ['/device-integration', {}, 'FeatureFallback'],
  ['/files', {}, 'FeatureFallback'],
  ['/files', { isExperimental: true }, 'FilesPage'],
  ['/files', { ...G03, isExperimental: true }, 'FeatureFallback'],
  ['/graphic-viewer', G03, 'GraphicViewerRoutes'],
  ['/graphic-viewer', { scadaStorageKind: 'xml' }, 'GraphicViewerRoutes'],
  ['/graphic-viewer', { scadaStorageKind: 'xml', software: 'G10.000' }, 'FeatureFallback'],
  ['/graphic-editor', { scadaStorageKind: 'xml', units: [] }, 'GraphicEditorRoutes'],
  ['/graphic-editor', { flags: { SCADAViewWright: false } }, 'GraphicEditorRoutes'],
  [
    '/graphic-editor',
    { flags: { SCADAViewWright: false, RemoteSMView: false } },
    'FeatureFallback',
  ],
  ['/graphic-viewer/3', { scadaStorageKind: undefined }, 'sent home'],
  ['/graphic-editor', { isOnAccessPoint: true }, 'sent home'],
  [LOCAL_EDIT, { isOnAccessPoint: true }, 'sent home'],
  [LOCAL_EDIT, { scadaStorageKind: undefined }, 'GraphicEditorRoutes'],
  [LOCAL_EDIT, { flags: { LocalGraphicView: false } }, 'FeatureFallback'],
])('%s with %j is %s', (address, changes, screen) => {
  expect(visit(address, changes).screen).toBe(screen)
})

test.each<[string, Changes, string[], string?]>([
  ['/', {}, ['*t346 /', 't2237 /graphic-viewer']],
  ['/', { isOnAccessPoint: true }, ['*t346']],
  ['/', { ...G08, scadaStorageKind: 'xml' }, ['*t346']],
  ['/graphic-viewer/3', {}, ['t346 /', '*t2237 /graphic-viewer']],
  ['/history/import', {}, ['t153 /history', '*t3847 /history/import']],
  ['/haccp', {}, ['*t3110']],
  ['/haccp/reports', {}, ['*t3110'], '/reports'],
  ['/graphic-editor', {}, ['*t2203']],
  ['/graphic-editor/edit/4', {}, ['*t2204 /graphic-editor/edit/4'], '/graphic-editor'],
  ['/graphic-editor/draw/4', {}, ['t2204 /graphic-editor/edit/4'], '/graphic-editor'],
  [LOCAL_EDIT, {}, [`*t2204 ${LOCAL_EDIT}`], '/graphic-editor'],
])('%s with %j has the tabs %j', (address, changes, tabTexts, back = undefined) => {
  expect(visit(address, changes)).toMatchObject({ tabTexts, back })
})

test('the device page counts its alarms, and leads back to the list of its kind', () => {
  const address = '/equipment/hvac_0-1/settings?page=2&device_type=refrig'
  const { tabTexts, tabs, back } = visit(address, { alarmCount: 2 })

  expect(tabTexts).toEqual([
    't42 /equipment/hvac_0-1/status',
    't152 /equipment/hvac_0-1/alarms',
    '*t902 /equipment/hvac_0-1/settings',
    't3392 /equipment/hvac_0-1/graph',
  ])
  expect(tabs[1]).toMatchObject({ showBadge: true, badgeText: 2, flag: 'AlarmManagement' })
  expect(back).toBe('/equipment?page=2&device_type=hvac')
  expect(visit(address, { flags: { Equipment: false } }).back).toBe('/')
})
