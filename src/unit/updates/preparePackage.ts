import { slicePackage, uploadSoftwareFileChunks } from '../files/packageUpload'
import type { InstallStage, Reporter } from './installReport'
import type { UnitAccess } from './restartWatch'
import {
  checkLpkVersion,
  checkSoftwarePrerequisites,
  loadQ47Database,
  runSecurityCheck,
  unzipUploadedFile,
} from './updateCommands'

export interface PackagePreparation extends UnitAccess {
  file: Blob
  isDatabase?: boolean
  checkPrerequisites?: boolean
  isLpk?: boolean
  /** A database of the older generation, which a newer unit converts. */
  isQ47ToHM60A?: boolean
}

/** Brings a package to the unit and has it checked there. The `percent` is that of the upload. */
export async function prepareSoftwarePackage(
  preparation: PackagePreparation,
  report?: Reporter,
): Promise<void> {
  const { url, user, file, isDatabase, isQ47ToHM60A } = preparation
  const chunks = slicePackage(file)
  const onNext = (index: number) =>
    report?.({ stage: 'uploading', percent: Math.ceil((100 * index) / chunks.length) })

  report?.({ stage: 'uploading', percent: 0 })
  await uploadSoftwareFileChunks(url, user, chunks, file.size, onNext, isDatabase, isQ47ToHM60A)
  for (const [stage, check] of checksOf(preparation)) {
    report?.({ stage, percent: 100 })
    await check(url, user, isDatabase)
  }
}

type Check = [InstallStage, typeof runSecurityCheck]

function checksOf({ checkPrerequisites, isLpk, isQ47ToHM60A }: PackagePreparation): Check[] {
  // Such a file is neither signed nor packed.
  if (isQ47ToHM60A) return [['loadingQ47', loadQ47Database]]
  const checks: Check[] = [
    ['securityChecking', runSecurityCheck],
    ['unzipping', unzipUploadedFile],
  ]
  if (checkPrerequisites) checks.push(['checking', checkSoftwarePrerequisites])
  else if (isLpk) checks.push(['checking', checkLpkVersion])
  return checks
}
