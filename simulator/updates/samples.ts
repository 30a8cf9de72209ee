import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { RunningSite } from '../startSite'
import { buildEdfZip, buildPackage, damaged, type PackageFile } from './packages'

/** Several chunks, so that there is progress to watch. */
const SOFTWARE_SIZE = 12_000_000

/** Puts updates on the site's server, and files to try every outcome into the folder. */
export async function provideSamples(site: RunningSite, folder: string) {
  const software = buildPackage({ kind: 'spk', size: SOFTWARE_SIZE })
  const system = buildPackage({ kind: 'lpk', size: SOFTWARE_SIZE })
  const edfFiles = buildPackage({ kind: 'epk' })
  for (const file of [software, system, edfFiles]) site.updateServer.offer(file)

  const text = (name: string, content: string) => ({ name, buffer: Buffer.from(content) })
  // biome-ignore format: a table reads best with one row to a line
  const samples: [Omit<PackageFile, 'mimeType'>, note: string][] = [
    [software, 'newer software; the update server offers it too'],
    [buildPackage({ kind: 'spk', version: '4.3.0', software: 'G09.000.170', needsOrbos: '5.4' }), 'needs Orbos 5.4 first'],
    [buildPackage({ kind: 'spk', version: '4.0.6', software: 'G09.000.145' }), 'older, and refused'],
    [damaged(buildPackage({ kind: 'spk', version: '4.2.2' })), 'damaged'],
    [system, 'a newer operating system; on the server too'],
    [edfFiles, 'EDF files; on the server too'],
    [buildEdfZip(), 'EDF files for the G08 site; on the server too'],
    [buildPackage({ kind: 'dpk' }), 'a database'],
    [buildPackage({ kind: 'q47' }), 'a G08 database, for either site'],
    [text('certificate.pem', await site.units[0].issueCertificate()), 'fits the first unit, until its certificate is reset'],
  ]

  await mkdir(folder, { recursive: true })
  await Promise.all(samples.map(([{ name, buffer }]) => writeFile(join(folder, name), buffer)))
  return samples.map(([{ name }, note]) => [name, note])
}
