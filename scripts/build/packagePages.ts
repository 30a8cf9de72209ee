import { cpSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { name, version } from '../../package.json'
import { bundleScript, projectPath } from './bundleScript'

export type Variant = 'desktop' | 'embedded'

/** Copies the built pages and lays the variant's own files from deploy/ over them. */
export async function packagePages(variant: Variant, pagesDirectory: string, target: string) {
  rmSync(target, { recursive: true, force: true })
  cpSync(pagesDirectory, target, { recursive: true })
  cpSync(projectPath(`deploy/${variant}`), target, { recursive: true })
  if (variant === 'desktop') await addElectronProgram(target)
}

async function addElectronProgram(target: string) {
  for (const script of ['electronMain', 'electronPreload']) {
    const entry = `src/shell/desktop/${script}.ts`
    await bundleScript({ entry, target: join(target, `${script}.cjs`), format: 'cjs' })
  }
  const manifest = { name, version, productName: 'Quillary Web', main: 'electronMain.cjs' }
  writeFileSync(join(target, 'package.json'), JSON.stringify(manifest, null, 2))
}
