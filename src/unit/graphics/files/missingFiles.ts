// Files that a failed save has left missing on their unit. This program then holds the only copies,
// which outlast the editor and the login.
import { inTurn } from '@/lib/inTurn'
import type { LoginUser } from '../../session/user'
import type { UnitRecord } from '../../site/unitRecord'
import { isSessionLost } from '../../wire/xmlError'
import { withFreshListing } from '../vizFiles'
import { type EditedFile, uploadGraphicFile } from './replaceFile'
import { readUnitViewNames } from './unitViewList'

interface Owner {
  url: string
  unit: Pick<UnitRecord, 'macAddr'>
}

const keptFiles = new Map<EditedFile, { ownerId: string; letGo: () => void }>()

/** Ends when the file need not be kept any longer. Until then it is lost with the window. */
export function keepMissingFile(file: EditedFile, owner: Owner): Promise<void> {
  releaseFile(file)
  return new Promise((letGo) => {
    keptFiles.set(file, { ownerId: idOf(owner), letGo })
  })
}

/** For one that is on its unit again. */
export function releaseFile(file: EditedFile) {
  keptFiles.get(file)?.letGo()
  keptFiles.delete(file)
}

/**
 * Puts back what the unit still lacks, as last saved. Gives the names of those that are back, and of
 * those that stay missing until the next try.
 */
export async function returnMissingFiles(owner: Owner, user: LoginUser) {
  const { url } = owner
  const returned: string[] = []
  const failed: string[] = []
  for (const [file, { ownerId }] of keptFiles) {
    if (ownerId !== idOf(owner)) continue
    const putBack = async (listed: readonly string[]) => {
      // Somebody else may have made another since.
      if (!listed.includes(file.name)) {
        const failure = await uploadGraphicFile(file, file.bytes, { url, user })
        if (failure) throw failure
        returned.push(file.name)
      }
      releaseFile(file)
    }
    try {
      await (file.kind === 'flp'
        ? inTurn(user, async () => putBack(await readUnitViewNames(url, user)))
        : withFreshListing(url, user, ({ files }) => putBack(files.file)))
    } catch (error) {
      if (isSessionLost(error)) throw error
      failed.push(file.name)
    }
  }
  return { returned, failed }
}

/** Not by the address alone, under which the next login may find another store. */
function idOf({ url, unit }: Owner) {
  return unit.macAddr || url
}
