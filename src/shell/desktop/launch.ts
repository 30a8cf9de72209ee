import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { runInNewContext } from 'node:vm'
import { SETTING_PREFIX } from '@/runtime/settings/settingKeys'

export interface Launch {
  appDirectory: string
  /** Settings as KEY=VALUE. */
  envVars: string[]
  isDebug: boolean
  /** Set for a development run, which shows this page in place of the packaged one. */
  devServerUrl?: string
}

/** The settings are those of the package's `env.js`, under those of the process's environment. */
export function readLaunch(appDirectory: string, environment = process.env): Launch {
  const window = { env: {} }
  runInNewContext(readFileSync(join(appDirectory, 'env.js'), 'utf8'), { window })
  return {
    appDirectory,
    envVars: Object.entries({ ...window.env, ...environment })
      .filter(([key]) => key.startsWith(SETTING_PREFIX))
      .map(([key, value]) => `${key}=${value}`),
    isDebug: environment.DESKTOP_DEBUG === 'true',
    devServerUrl: environment.DESKTOP_DEV_SERVER,
  }
}
