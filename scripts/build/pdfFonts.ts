import { createReadStream } from 'node:fs'
import { copyFile, mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import type { Plugin } from 'vite'
import { projectPath } from './bundleScript.ts'

const FOLDER = 'fonts'
/** File beside the pages: its source among the font packages. */
const FILES = {
  'NotoSans.ttf': 'noto-sans/400Regular/NotoSans_400Regular.ttf',
  'NotoSans.LICENSE_FONT': 'noto-sans/LICENSE_FONT',
  'NotoSansCJK.ttf': 'noto-sans-sc/400Regular/NotoSansSC_400Regular.ttf',
  'NotoSansCJK.LICENSE_FONT': 'noto-sans-sc/LICENSE_FONT',
  'Roboto.ttf': 'roboto/400Regular/Roboto_400Regular.ttf',
  'Roboto.LICENSE_FONT': 'roboto/LICENSE_FONT',
}

/** The fonts that PDFs embed. They are copied past the bundle, which would hash and weigh 11 MB. */
export function pdfFonts(): Plugin {
  const files = Object.entries(FILES).map(([name, source]) => ({
    name,
    path: projectPath(`node_modules/@expo-google-fonts/${source}`),
  }))
  return {
    name: 'pdf-fonts',
    configureServer(server) {
      for (const { name, path } of files) {
        server.middlewares.use(`/${FOLDER}/${name}`, (_, response, next) => {
          createReadStream(path).on('error', next).pipe(response)
        })
      }
    },
    async writeBundle({ dir = '' }) {
      await mkdir(join(dir, FOLDER), { recursive: true })
      await Promise.all(files.map(({ name, path }) => copyFile(path, join(dir, FOLDER, name))))
    },
  }
}
