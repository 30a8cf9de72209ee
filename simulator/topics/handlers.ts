/*
 * Gathers the commands of the topics into one table from command name to handler. Importing a
 * topic runs its module, which may also register things elsewhere, as graphics does with its
 * generated listing. The imports without a name exist only for that effect, so removing one as
 * unused would lose its menus.
 */
import { Claims } from '../claims'
import type { Handler } from '../wire/command'
import { alarms } from './alarms'
import { certificates } from './certificates'
import { database } from './database'
import { deviceFiles } from './deviceFiles'
import { devices } from './devices'
import { diagnostics } from './diagnostics'
import { edfUpdates } from './edfUpdates'
import { exportedFiles } from './exportedFiles'
import { files } from './files'
import { graphics } from './graphics'
import { history } from './history'
import { menus } from './menus/commands'
import { deviceTabs } from './menus/deviceTabs'
import { staging } from './menus/staging'
import { parameters } from './parameters'
import { pointValues } from './pointValues'
import { recentHistory } from './recentHistory'
import { reports } from './reports'
import { schedules } from './schedules'
import { softwareUpdates } from './softwareUpdates'
import { units } from './units'
import { configuring } from './wizards/configuring'
import { controllerFile } from './wizards/controllerFile'
import { copying } from './wizards/copying'
import { scans } from './wizards/scans'
// These have no commands of their own; loading them adds their menus.
import './menus/tree/alarmStatus'
import './menus/tree/calculations'
import './menus/tree/history'
import './menus/tree/information'
import './menus/tree/leakDetectors'
import './menus/tree/miscellaneous'
import './menus/tree/network'
import './menus/tree/refrigeration'
import './menus/tree/system'
import './menus/tree/time'
import './menus/tree/users'
import './wizards/scanTables'

/** A new topic is a new file in this folder and its name in this list. */
const TOPICS = [
  alarms,
  certificates,
  configuring,
  controllerFile,
  copying,
  database,
  deviceFiles,
  devices,
  deviceTabs,
  diagnostics,
  edfUpdates,
  exportedFiles,
  files,
  graphics,
  history,
  menus,
  parameters,
  pointValues,
  recentHistory,
  reports,
  scans,
  schedules,
  softwareUpdates,
  staging,
  units,
]

/**
 * Claims throws when a name is claimed twice, so two topics that define the same command stop the
 * simulator while it loads, instead of one silently replacing the other.
 */
export const HANDLERS = new Claims<Handler>()
// A topic that is imported but not listed in TOPICS gets none of its commands registered here.
// Object.entries ignores the index that flatMap also passes, so it can be given directly.
for (const [name, handler] of TOPICS.flatMap(Object.entries)) HANDLERS.claim(name, handler)
