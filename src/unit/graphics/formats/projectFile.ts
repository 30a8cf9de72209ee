import { parseXml } from '../../wire/parseXml'
import { toRecord } from '../../wire/reply'

interface ProjectFile {
  project?: { flpfiles?: { flpfile?: { name?: string }[] } }
}

/** The names of the `.flp` files that a `.dpj` project lists. Fails for a text that is not XML. */
export async function parseProjectFile(text: string): Promise<string[]> {
  const shape = { project: { flpfiles: { flpfile: [{}] } } } as const
  const { project } = toRecord<ProjectFile>(await parseXml(text), shape)
  return project?.flpfiles?.flpfile?.flatMap(({ name }) => name || []) ?? []
}
