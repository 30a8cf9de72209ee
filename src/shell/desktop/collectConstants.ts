import { SETTING_PREFIX, type SettingsRecord } from '@/runtime/settings/settingKeys'

/** Gathers `desktopConstants` from a command line. */
export function collectConstants(commandLine: string[]): SettingsRecord {
  return Object.fromEntries(
    commandLine
      .map(splitAtEquals)
      .map(([key, value]) => `${key.toUpperCase()}=${value}`)
      .filter((argument) => argument.includes(SETTING_PREFIX))
      // Only leading dashes go: a token may hold two in a row.
      .map((argument) => splitAtEquals(argument.replace(/^--/, ''))),
  )
}

function splitAtEquals(argument: string): [string, string] {
  const [key = '', ...rest] = argument.split('=')
  return [key, rest.join('=')]
}
