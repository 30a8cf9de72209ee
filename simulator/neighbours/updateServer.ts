import type { IncomingMessage, ServerResponse } from 'node:http'
import { extname } from 'node:path'
import { format } from 'date-fns/format'
import { allowCrossOrigin, requestPath, send, sendNotFound } from '../http/exchange'
import { causeTrouble, type Trouble, type TroubleScope, takeTrouble } from '../trouble'
import { installedEdfFiles, writtenAt } from '../updates/edfFiles'
import { buildEdfZip, type PackageFile, packageNamed } from '../updates/packages'

const KINDS = ['spk', 'lpk', 'epk'] as const
const FOLDERS = { spk: '/sw_shared/', lpk: '/Orbos_shared/', epk: '/EDF_shared/' }
const ZIP_FOLDER = '/download/cooling/FoodRetail/RZ-HM/'

type ServerTrouble = Trouble | keyof typeof DOWNLOAD_FAULTS

interface ServerScope extends Pick<TroubleScope, 'times' | 'after'> {
  /** Default: any request. */
  action?: 'latest' | 'listing' | 'download'
}

const DOWNLOAD_FAULTS = {
  'cut-off': (response, file) => sendHalf(response, file, () => response.destroy()),
  stalls: (response, file) => sendHalf(response, file),
  'no-size': (response, { buffer }) => response.writeHead(200).end(buffer),
} satisfies Record<string, (response: ServerResponse, file: PackageFile) => unknown>

/**
 * The maker's servers: for each kind of package a script that names the newest, and a folder; and
 * the listed folder of EDF zips for the older generations.
 */
export function createUpdateServer() {
  const offered = new Map<string, PackageFile>()
  const troubles: (ServerScope & { trouble: Trouble })[] = []
  const downloadFaults: (ServerScope & { trouble: keyof typeof DOWNLOAD_FAULTS })[] = []
  let edfZips: PackageFile[] | undefined

  const controls = {
    /** At first the versions that the units run, so that no update is due unless a test says so. */
    latest: { spk: 'HM60A-4.1.2.spk', lpk: 'Orbos5.3.lpk', epk: 'EDF_Files_Update_20240214.epk' },
    /** Every path that was asked for, oldest first. */
    requests: [] as string[],
    /** In the order of the listing, which takes the dates from the names. */
    get edfZips() {
      // Most sites never ask for them.
      edfZips ??= usualEdfZips()
      return edfZips
    },
    set edfZips(zips) {
      edfZips = zips
    },
    /** Makes this file the newest of the kind that its ending tells. */
    offer(file: PackageFile) {
      const kind = KINDS.find((each) => extname(file.name) === `.${each}`)
      if (!kind) throw new Error(`The server has no folder for ${file.name}`)
      controls.latest[kind] = file.name
      offered.set(file.name, file)
    },
    trouble(trouble: ServerTrouble, scope: ServerScope = {}) {
      if (isDownloadFault(trouble)) downloadFaults.push({ trouble, ...scope })
      else troubles.push({ trouble, ...scope })
    },
    recover() {
      troubles.length = 0
      downloadFaults.length = 0
    },
  }

  function fileAt(path: string) {
    const kind = KINDS.find((each) => path === FOLDERS[each] + controls.latest[each])
    if (!kind) return controls.edfZips.find(({ name }) => path === ZIP_FOLDER + name)
    return offered.get(controls.latest[kind]) ?? packageNamed(kind, controls.latest[kind])
  }

  async function serve(request: IncomingMessage, response: ServerResponse) {
    if (allowCrossOrigin(request, response, { headers: 'content-type' })) return
    const path = requestPath(request)
    controls.requests.push(path)
    const kind = KINDS.find((each) => path === `/get_${each}_latest.php`)
    const action = kind ? 'latest' : path === ZIP_FOLDER ? 'listing' : 'download'
    const names = [undefined, action]
    if (await causeTrouble(troubles, { names }, response)) return

    if (kind) return send(response, 200, 'text/plain', controls.latest[kind])
    if (action === 'listing') return send(response, 200, 'text/html', listing(controls.edfZips))
    const file = fileAt(path)
    if (!file) return sendNotFound(response)
    const fault = takeTrouble(downloadFaults, { names })
    if (fault) DOWNLOAD_FAULTS[fault](response, file)
    else send(response, 200, file.mimeType, file.buffer)
  }

  return { controls, serve }
}

function isDownloadFault(trouble: ServerTrouble): trouble is keyof typeof DOWNLOAD_FAULTS {
  return typeof trouble === 'string' && trouble in DOWNLOAD_FAULTS
}

function sendHalf(response: ServerResponse, { buffer }: PackageFile, onSent?: () => void) {
  response.writeHead(200, { 'content-length': buffer.length, 'cache-control': 'no-store' })
  response.write(buffer.subarray(0, Math.floor(buffer.length / 2)), onSent)
}

/** The newest is neither the first nor the last, and not the greatest when dates sort as text. */
function usualEdfZips() {
  const older = (date: string) =>
    buildEdfZip(
      installedEdfFiles(30).map((file) => ({ ...file, date })),
      `RZ_ED3_files_${date.replaceAll('-', '_')}.zip`,
    )
  return [older('2023-05-12'), buildEdfZip(), older('2023-09-20')]
}

function listing(zips: PackageFile[]) {
  const lines = zips.map(({ name, buffer }) => {
    const date = /\d{4}_\d\d_\d\d/.exec(name)?.[0].replaceAll('_', '-')
    const day = date ? format(writtenAt(date), 'M/d/yyyy') : ''
    const facts = `${day.padStart(10)}  9:05 AM   ${buffer.length} `
    return `${facts}<a href="${ZIP_FOLDER}${name}">${name}</a><br>`
  })
  const parent = '<a href="/download/cooling/FoodRetail/">[To Parent Directory]</a><br><br>'
  return `<html><head><title>${ZIP_FOLDER}</title></head><body><h1>${ZIP_FOLDER}</h1><hr>
<pre>${parent}${lines.join('')}</pre><hr></body></html>`
}
