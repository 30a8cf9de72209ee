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

const ownerIds = new Map<EditedFile, string>()

export function keepMissingFile(file: EditedFile, owner: Owner) {
  ownerIds.set(file, idOf(owner))
}

/**
 * Puts back what the unit still lacks, as last saved. Gives the names of those that are back, and of
 * those that stay missing until the next try.
 */
export async function returnMissingFiles(owner: Owner, user: LoginUser) {
  const { url } = owner
  const returned: string[] = []
  const failed: string[] = []
  for (const [file, ownerId] of ownerIds) {
    if (ownerId !== idOf(owner)) continue
    const putBack = async (listed: readonly string[]) => {
      // The editor may have saved it since, or somebody else has made another.
      if (file.presence && !listed.includes(file.name)) {
        const failure = await uploadGraphicFile(file, file.bytes, { url, user })
        if (failure) throw failure
        returned.push(file.name)
      }
      ownerIds.delete(file)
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
