import { expect, test } from 'vitest'
import { twoUnitSite } from '../../simulator/sites/smallSites'
import { logInToSite } from '../../testing/logInToSite'
import { AlarmState, fetchDeviceAlarms } from './alarms/alarms'
import { fetchActiveAlarmReport, fetchAlarmRefs } from './alarms/siteAlarms'
import { readIoDeviceParams } from './devices/dataPoints'
import { fetchDevicesByType, readUnitDevices } from './devices/deviceLists'
import {
  readCsDeviceValue,
  readDeviceParameterValues,
  readParameterInfo,
} from './devices/deviceValues'
import { DeviceKind } from './devices/enumerations'
import { fetchEdfVersions } from './files/csvFiles'
import { readDeviceHistoryCfg } from './history/queries'
import { requestAuth } from './session/login'
import { credentialsOf } from './session/user'
import { fetchPreferredHomeScreen } from './site/homeScreen'
import { fetchPollingSuspension } from './site/pollingSuspension'
import { readUnits } from './site/unitRecord'
import { XmlAction } from './wire/vocabulary'

test.for(['attributes', 'twice'] as const)(
  'every read gives the same when the text fields come in another form: %s',
  async (bend) => {
    const { main, url, user, units, mainUnit } = await logInToSite(twoUnitSite())
    const devices = await fetchDevicesByType([url, 'refrig', user, units])
    const dairy = devices.find(({ name }) => name === 'Dairy 1') ?? {}
    const readPoints = (action: XmlAction) => readIoDeviceParams(url, user, action, { addr: '0' })
    const reads = Object.entries({
      login: async () => ({ ...(await requestAuth(url, user)), session_token: undefined }),
      units: () => readUnits(url, user),
      homeScreen: () => fetchPreferredHomeScreen(url, credentialsOf(user)),
      suspension: () => fetchPollingSuspension(url, user),
      alarmRefs: () => fetchAlarmRefs([url, AlarmState.ACTIVE, user, units]),
      alarms: () => fetchActiveAlarmReport([url, user, units]),
      deviceAlarms: () => fetchDeviceAlarms([url, mainUnit, AlarmState.ACTIVE, user, dairy]),
      refrigeration: () => fetchDevicesByType([url, 'refrig', user, units]),
      hvac: () => fetchDevicesByType([url, 'hvac', user, units]),
      models: () => readUnitDevices(url, mainUnit, DeviceKind.T_EVAP, user),
      deviceValue: () => readCsDeviceValue(url, units, dairy, user),
      parameters: () => readDeviceParameterValues(url, dairy, user),
      meter: () => readParameterInfo(url, user, null, { type: 'METER', name: 'Main incomer' }),
      sensors: () => readPoints(XmlAction.READ_SENSORS),
      history: async () => (await readDeviceHistoryCfg(url, user, mainUnit, dairy)).history_cfg,
      file: () => fetchEdfVersions(url, user, false),
    })

    for (const [name, read] of reads) {
      main.recover()
      const plain = await read()
      // A file's pieces and offsets are lists: a second one means something else.
      const fields = name === 'file' ? ['filename', 'access_area', 'done'] : undefined
      main.trouble({ bend, fields }, { times: Infinity })
      expect.soft(await read().catch(String), name).toEqual(plain)
    }
  },
)
