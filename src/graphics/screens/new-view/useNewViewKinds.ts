/*
 * Gathers what the site, the session, the feature flags and the file lists say into one situation,
 * and derives the options, the first choice and the proposed names from it. It recomputes on each
 * render, so the answers follow the lists as they load. The result also carries what useCreateView
 * needs to act: the storage, the access and the functions that read the lists again.
 */
import { useFeatureFlag } from '@/runtime/flags/featureHub'
import { useSCADA } from '@/runtime/graphics-storage/SCADAProvider'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { isEmbedded } from '@/runtime/settings/settings'
import { useUnit } from '@/runtime/site/UnitProvider'
import { useSoftwareVersions } from '@/runtime/updates/useSoftwareVersions'
import { ViewKind } from '@/unit/graphics/constants'
import { nextLocalViewFileName } from '@/unit/graphics/files/localFiles'
import { nextUnitViewFileName } from '@/unit/graphics/files/newFiles'
import { RemoteUiKind } from '@/unit/graphics/migration/remoteUi'
import { UpdateType } from '@/unit/updates/updateTypes'
import { useLocalGraphicFiles } from '../../core/files/useLocalGraphicFiles'
import { useRemoteSmFiles } from '../../core/files/useRemoteSmFiles'
import { useSelectedRemoteUi } from '../../core/migration/useSelectedRemoteUi'
import { findInitialKind, listKindOptions, type Situation } from './kindOptions'

/**
 * Derived from the hook, so a field added to its result reaches useCreateView without a second
 * declaration.
 */
export type NewViewKinds = ReturnType<typeof useNewViewKinds>

/** Which kinds of view this site can take now, and under which names. */
export function useNewViewKinds() {
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const [loginUnit] = useUnit().units
  const { instance, isLoading, storageConnectionError } = useSCADA().scadaStorage
  // A connection error hides even an existing instance. The cloud count is then undefined, and the
  // cloud kind is refused for want of a storage.
  const storage = storageConnectionError ? null : instance
  const { remoteSMFileNames: unitNames, isHM60A, ...unitFiles } = useRemoteSmFiles()
  const { vizFileData, ...localFiles } = useLocalGraphicFiles()
  // The kind of unit selects which software's version is asked for; that version later helps to
  // explain a refused unit view.
  const versions = useSoftwareVersions(isHM60A ? UpdateType.SPK : UpdateType.Q47, url, user)

  // Some fields call hooks in place. They run on every render in the same order, so none may be
  // moved behind a condition.
  const situation: Situation = {
    isEmbedded,
    isHM60A,
    isStorageLoading: isLoading,
    cloudCount: storage?.getViews().length,
    offersUnitViews: useFeatureFlag('RemoteSMView'),
    offersLocalViews: useFeatureFlag('LocalGraphicView'),
    softwareVersion: versions.currentVersions.softwareVersion,
    servesOlderUi: useSelectedRemoteUi(url) === RemoteUiKind.qyb,
    hasListingFailed: Boolean(unitFiles.fetchRemoteSMFileError),
    unitViewCount: unitNames?.length,
    localCount: vizFileData?.files.file.length,
  }
  // A name follows from the names already taken, so it stays undefined until its list is there.
  // The cloud kind gets no proposal.
  const proposedNames: Partial<Record<ViewKind, string>> = {
    [ViewKind.REMOTE_VIEW_SM]: unitNames ? nextUnitViewFileName(unitNames) : undefined,
    [ViewKind.LOCAL_VIEW]:
      vizFileData && loginUnit && nextLocalViewFileName(vizFileData, loginUnit),
  }
  // The access is an object only when both a user and a login unit exist; without it useCreateView
  // sends nothing to the unit.
  return {
    ...{ storage, isHM60A, proposedNames },
    options: listKindOptions(situation),
    initialKind: findInitialKind(situation),
    access: user && loginUnit && { url, user, loginUnit },
    currentSecurityLevel: unitFiles.currentSecurityLevel,
    rereadUnitFiles: unitFiles.mutate,
    rereadLocalFiles: localFiles.mutate,
  }
}
