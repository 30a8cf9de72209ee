/*
 * Decides which kinds of view can be created and why the others are refused, from a plain snapshot
 * of the site. Nothing here fetches or keeps state, so equal situations give equal answers. A
 * refused kind stays in the list with its reason, while one that is not offered is left out. The
 * initial choice reuses that list, so it cannot disagree with the refusals.
 */
import { compareDottedVersions } from '@/lib/versions'
import { MAX_CLOUD_VIEWS, MAX_LOCAL_VIEWS, ViewKind } from '@/unit/graphics/constants'
import { MIN_UNIT_VIEW_SOFTWARE_VERSION } from '@/unit/graphics/files/unitViewList'

export interface Situation {
  isEmbedded: boolean
  isStorageLoading: boolean
  /** Of the top level. Nothing without a storage. */
  cloudCount?: number
  offersUnitViews: boolean
  offersLocalViews: boolean
  isHM60A: boolean
  softwareVersion?: string
  servesOlderUi: boolean
  hasListingFailed: boolean
  /** Nothing while the unit has not listed them. */
  unitViewCount?: number
  localCount?: number
}

/** All texts are message keys. */
export interface KindOption {
  kind: ViewKind
  label: string
  information: string
  /** Why it cannot be chosen. */
  refusal?: string
}

export function listKindOptions(situation: Situation): KindOption[] {
  // An unknown local count passes as 0, so the kind is not refused while its list is awaited;
  // findInitialKind makes up for that.
  const { offersUnitViews, offersLocalViews, servesOlderUi, localCount = 0 } = situation
  const cloud = {
    kind: ViewKind.REMOTE_VIEW_CLOUD,
    label: 't3812',
    information: 't3814',
    refusal: refuseCloudView(situation),
  }
  const unit = {
    kind: ViewKind.REMOTE_VIEW_SM,
    label: 't3811',
    information: servesOlderUi ? 't3887' : 't3809',
    refusal: refuseUnitView(situation),
  }
  const local = {
    kind: ViewKind.LOCAL_VIEW,
    label: 't3813',
    information: 't3815',
    refusal: localCount >= MAX_LOCAL_VIEWS ? 't3576' : undefined,
  }
  // This order also ranks the kinds, since findInitialKind takes the first that fits.
  return [cloud, ...(offersUnitViews ? [unit] : []), ...(offersLocalViews ? [local] : [])]
}

/** The cloud kind even where it is refused, so that the user learns why. */
export function findInitialKind(situation: Situation): ViewKind | undefined {
  if (!situation.isStorageLoading && !situation.isEmbedded) return ViewKind.REMOTE_VIEW_CLOUD
  // With localCount undefined the local kind looks free but is not preselected. If the others are
  // refused too, the result is undefined.
  const isListed = (kind: ViewKind) =>
    kind !== ViewKind.LOCAL_VIEW || situation.localCount !== undefined
  return listKindOptions(situation).find(({ kind, refusal }) => !refusal && isListed(kind))?.kind
}

function refuseCloudView({ isEmbedded, isStorageLoading, cloudCount }: Situation) {
  if (isEmbedded) return 't3883'
  if (isStorageLoading) return 't3802'
  // It must come before the comparison: undefined >= MAX_CLOUD_VIEWS is false and would let the
  // kind through.
  if (cloudCount === undefined) return 't959'
  return cloudCount >= MAX_CLOUD_VIEWS ? 't3828' : undefined
}

function refuseUnitView(situation: Situation) {
  // A missing count is set to the limit, so it fails the test for a free place and falls through
  // to the checks that explain why.
  const { servesOlderUi, unitViewCount = MAX_LOCAL_VIEWS, isHM60A, softwareVersion } = situation
  if (servesOlderUi) return 't3887'
  if (unitViewCount < MAX_LOCAL_VIEWS) return undefined
  if (!isHM60A) return 't3850'
  if (situation.hasListingFailed) return 't3818'
  if (compareDottedVersions(softwareVersion, MIN_UNIT_VIEW_SOFTWARE_VERSION) === -1) return 't3868'
  return 't3576'
}
