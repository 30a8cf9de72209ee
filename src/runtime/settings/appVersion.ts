import { appPackage, getSetting } from './settings'

export function getAppVersionText(short = false): string {
  const configured = getSetting('QYW_VERSION')
  return configured ? toReleasedVersion(configured) : `${short ? '' : 'v'}${appPackage.version} `
}

/** The setting runs one patch ahead of the release that carries it. */
export function toReleasedVersion(version: string): string {
  return version.replace(
    /^(\d+\.\d+)\.(\d+)(.*)$/s,
    (_, majorMinor: string, patch: string, rest: string) =>
      `${majorMinor}.${Math.max(Number(patch) - 1, 0)}${rest.replace(/\.0$/, '')}`,
  )
}
