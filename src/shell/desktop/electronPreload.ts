import { contextBridge } from 'electron'
import { collectConstants } from './collectConstants'

contextBridge.exposeInMainWorld('desktopConstants', collectConstants(process.argv))
