import { isOlderGeneration, isUnitGeneration } from '../site/generations'
import type { UnitRecord } from '../site/unitRecord'
import { SwUpgradeCmd } from '../wire/vocabulary'
import { compareSoftwareVersions } from './compareVersions'

export enum UpdateType {
  /** Device description files. */
  EPK = 'EPK',
  /** The system software. */
  SPK = 'SPK',
  /** The operating system. */
  LPK = 'LPK',
  /** A database. */
  DPK = 'DPK',
  /** A database of the older generations. */
  Q47 = 'Q47',
  /** Device description files of the older generations. */
  ED3 = 'ED3',
}

/** Base addresses from the settings. An installation need not have either. */
export interface UpdateServers {
  updateServerUrl?: string
  fileDownloadServerUrl?: string
}

export interface UpdateTypeSettings {
  /** Where the packages lie. Absent, like `latestFileUrl`, when its server is not configured. */
  filesFolder: string | undefined
  /** The script that answers with the name of the newest package. */
  latestFileUrl: string | undefined
  titleKey: string
  acceptedFileType: string
  checkPrerequisites: boolean
  backUpFilesAvailable: boolean
  backUpFilesCmd: SwUpgradeCmd
  loadSoftwareCmd: SwUpgradeCmd
  getFileVersion: (fileName: string) => string
  /** In milliseconds. */
  installTimeout: number
  isDBUpdateFlow: boolean
  compareFileVersion: typeof compareSoftwareVersions
}

export function getUpdateTypeSettings(
  type: UpdateType,
  servers: UpdateServers = {},
): UpdateTypeSettings {
  const { folder, script, ...settings } = { ...USUAL_SETTINGS, ...SETTINGS[type] }
  const folderServer =
    type === UpdateType.ED3 ? servers.fileDownloadServerUrl : servers.updateServerUrl
  return {
    filesFolder: onServer(folderServer, folder),
    latestFileUrl: onServer(servers.updateServerUrl, script),
    ...settings,
    getFileVersion: (fileName) => getVersionFromFileName(fileName, type),
    compareFileVersion: compareSoftwareVersions,
  }
}

/** Whether the unit's generation takes such files. Some units accept others, and ignore them. */
export function isUpdateForUnit(type: UpdateType, unit: Pick<UnitRecord, 'software'>): boolean {
  switch (type) {
    case UpdateType.SPK:
      return true
    case UpdateType.ED3:
      return isOlderGeneration([unit])
    case UpdateType.EPK:
    case UpdateType.LPK:
      return !isOlderGeneration([unit])
    case UpdateType.Q47:
      return isUnitGeneration([unit], ['G08'])
    case UpdateType.DPK:
      return !isUnitGeneration([unit], ['G08'])
  }
}

/** The name itself when it does not follow the pattern of its type. */
export function getVersionFromFileName(fileName: string, type: UpdateType): string {
  const parts = fileName.split('_')
  switch (type) {
    case UpdateType.SPK: {
      const lowerCased = fileName.toLowerCase()
      if (lowerCased.includes('hm60a-')) return lowerCased.replace('hm60a-', '').replace('.spk', '')
      return parts[2] ? parts[2].slice(2) : fileName
    }
    case UpdateType.LPK:
      return fileName.replace('.lpk', '').replace('Orbos', '')
    case UpdateType.EPK:
      return parts[3] ? parts[3].replace('.epk', '') : fileName
    default:
      return fileName
  }
}

const USUAL_SETTINGS = {
  folder: '/EDF_shared',
  script: '/get_epk_latest.php',
  checkPrerequisites: false,
  backUpFilesAvailable: false,
  backUpFilesCmd: SwUpgradeCmd.BACKUP_FILES_EDF,
  loadSoftwareCmd: SwUpgradeCmd.SOFTWARE_UPGRADE,
  isDBUpdateFlow: false,
}

type OwnSettings = Partial<typeof USUAL_SETTINGS> &
  Pick<UpdateTypeSettings, 'titleKey' | 'acceptedFileType' | 'installTimeout'>

const SETTINGS: Record<UpdateType, OwnSettings> = {
  SPK: {
    titleKey: 't2260',
    acceptedFileType: '.spk',
    installTimeout: 120_000,
    folder: '/sw_shared',
    script: '/get_spk_latest.php',
    checkPrerequisites: true,
    backUpFilesAvailable: true,
    backUpFilesCmd: SwUpgradeCmd.BACKUP_FILES,
  },
  LPK: {
    titleKey: 't3023',
    acceptedFileType: '.lpk',
    installTimeout: 240_000,
    folder: '/Orbos_shared',
    script: '/get_lpk_latest.php',
    loadSoftwareCmd: SwUpgradeCmd.SOFTWARE_UPGRADE_ORBOS,
  },
  EPK: {
    titleKey: 't3024',
    acceptedFileType: '.epk',
    installTimeout: 120_000,
    backUpFilesAvailable: true,
  },
  DPK: {
    titleKey: 't3037',
    acceptedFileType: '.dpk,.q47',
    installTimeout: 40_000,
    loadSoftwareCmd: SwUpgradeCmd.LOAD_VERIFIED_DATABASE,
    isDBUpdateFlow: true,
  },
  Q47: {
    titleKey: 't3037',
    acceptedFileType: '.q47',
    installTimeout: 600_000,
    isDBUpdateFlow: true,
  },
  ED3: {
    titleKey: 't3024',
    acceptedFileType: '.zip',
    installTimeout: 600_000,
    folder: '/download/cooling/FoodRetail/RZ-HM/',
  },
}

function onServer(server: string | undefined, path: string): string | undefined {
  return server ? server.replace(/\/$/, '') + path : undefined
}
