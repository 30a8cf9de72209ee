import { alarms } from './alarms'
import { certificates } from './certificates'
import { database } from './database'
import { devices } from './devices'
import { exportedFiles } from './exportedFiles'
import { files } from './files'
import { history } from './history'
import { menus } from './menus'
import { parameters } from './parameters'
import { units } from './units'

/** A new topic is a new file in this folder and its name in this list. */
const TOPICS = [
  alarms,
  certificates,
  database,
  devices,
  exportedFiles,
  files,
  history,
  menus,
  parameters,
  units,
]

export const HANDLERS = new Map(TOPICS.flatMap((topic) => Object.entries(topic)))
