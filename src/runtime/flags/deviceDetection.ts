import { findAppleDevice } from '@/lib/appleDevice'

export type DeviceDetection = ReturnType<typeof getDeviceDetection>

/** What the user-agent text tells of the client. Here `isEmbedded` is a kind of client device. */
export function getDeviceDetection({
  userAgent,
  maxTouchPoints,
}: Pick<Navigator, 'userAgent' | 'maxTouchPoints'> = navigator) {
  const says = (pattern: RegExp) => pattern.test(userAgent)

  const appleDevice = findAppleDevice({ userAgent, maxTouchPoints })
  const isIPad = appleDevice === 'iPad'
  const isIOS = Boolean(appleDevice)
  const isAndroid = says(/Android/)
  const isWearable = says(/watch|Wear ?OS|Glass/i)
  const isEmbedded = says(/Tesla|QtCarBrowser|Smart-?TV|HbbTV|Windows (CE|IoT)/i)
  const isAppliance = isWearable || isEmbedded
  const isTablet = !isAppliance && (isIPad || says(/Tablet;/) || (isAndroid && !says(/Mobi/)))
  const isMobileOnly = !isAppliance && !isTablet && says(/Mobi|iPhone|iPod/)
  const isEdge = says(/Edg(e|A|iOS)?\//)
  const isOpera = says(/OPR\/|OPiOS|Opera/)

  return {
    isAndroid,
    isDesktop: !isAppliance && !isTablet && !isMobileOnly,
    isEmbedded,
    isIOS,
    isMacOs: !isIOS && says(/Mac OS X/),
    isMobile: isTablet || isMobileOnly,
    isWearable,
    isWindows: says(/Windows/),
    isMobileOnly,
    isTablet,
    isChrome: !isEdge && !isOpera && says(/Chrome\/|CriOS/),
    isEdge,
    isFirefox: says(/Firefox\/|FxiOS/),
    isOpera,
  }
}

export function isInternetExplorer() {
  return /MSIE |Trident\//.test(navigator.userAgent)
}

export function toFeatureHubDevice(device: Partial<DeviceDetection>) {
  if (device.isMobile) return 'mobile'
  if (device.isDesktop) return 'desktop'
  if (device.isWearable) return 'watch'
  return device.isEmbedded ? 'embedded' : 'browser'
}

export function toFeatureHubPlatform(device: Partial<DeviceDetection>) {
  if (device.isWindows) return 'windows'
  if (device.isMacOs) return 'macos'
  if (device.isAndroid) return 'android'
  return device.isIOS ? 'ios' : 'windows'
}
