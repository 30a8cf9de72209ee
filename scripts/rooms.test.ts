import { readdirSync, readFileSync } from 'node:fs'
import { posix } from 'node:path'
import { expect, test } from 'vitest'

const GROUND = ['lib', 'unit', 'design', 'runtime', 'catalogue']
const SHARED_SCREENS = ['configuration', 'history', 'equipment']
const SCREENS = [...SHARED_SCREENS, 'maintenance', 'wizards', 'integration', 'graphics']

/** Room: may import. */
const ROOMS: Record<string, string[]> = {
  lib: [],
  unit: ['lib'],
  catalogue: ['lib'],
  design: ['lib'],
  runtime: ['lib', 'unit', 'design'],
  configuration: GROUND,
  history: GROUND,
  equipment: [...GROUND, 'configuration', 'history'],
  maintenance: [...GROUND, ...SHARED_SCREENS],
  wizards: [...GROUND, ...SHARED_SCREENS],
  integration: [...GROUND, ...SHARED_SCREENS],
  graphics: [...GROUND, ...SHARED_SCREENS],
  app: [...GROUND, ...SCREENS],
  shell: [...GROUND, ...SCREENS, 'app'],
}

const BANS: [importer: RegExp, imported: RegExp, reason: string][] = [
  [/^src\/(lib|unit|catalogue)\//, /^(react|swr)\b/, 'this room runs without React'],
  [/^src\/(?!design\/)/, /^styled-components/, 'style with design/foundation/styling/'],
  [/^src\/(?!unit\/)/, /^src\/unit\/wire\/command$/, 'only the topics of unit/ send commands'],
  [
    /^src\/design\/foundation\//,
    /^src\/design\/components\//,
    'components stand on the foundation',
  ],
]

const IMPORT = /(?:\bfrom |^import |\bimport\()'([^']+)'/gm

function findFault(file: string, specifier: string): string | undefined {
  const isRelative = specifier.startsWith('.')
  const target = isRelative ? posix.join(file, '..', specifier) : specifier.replace(/^@\//, 'src/')
  const ban = BANS.find(([importer, imported]) => importer.test(file) && imported.test(target))
  if (ban) return ban[2]

  if (!target.startsWith('src/')) {
    const mayLeave = !isRelative || file.includes('.test.') || target === 'package.json'
    return mayLeave ? undefined : 'only tests reach out of src/'
  }
  const [from = '', to = ''] = [file, target].map((path) => path.split('/')[1])
  if (from === to) return isRelative ? undefined : 'the own room goes by relative path'
  if (!ROOMS[from]?.includes(to)) return `${from}/ may not import ${to}/`
  return isRelative ? 'another room is reached through @/' : undefined
}

test('every import goes the way of the rooms', () => {
  const imports = readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter((name) => /\.tsx?$/.test(name))
    .map((name) => `src/${name.replaceAll('\\', '/')}`)
    .flatMap((file) =>
      [...readFileSync(file, 'utf8').matchAll(IMPORT)].map(([, specifier = '']) => ({
        file,
        specifier,
        fault: findFault(file, specifier),
      })),
    )

  expect(imports).not.toEqual([])
  expect(imports.filter(({ fault }) => fault)).toEqual([])
})

test.each([
  ['src/history/page/Page.tsx', '../../configuration/list/List'],
  ['src/history/page/Page.tsx', '@/equipment/Tree'],
  ['src/equipment/Tree.tsx', '../history/page/Page'],
  ['src/equipment/Tree.tsx', '../../simulator/records'],
  ['src/equipment/Tree.tsx', '@/unit/wire/command'],
  ['src/equipment/Tree.tsx', 'styled-components'],
  ['src/unit/site/units.ts', 'react-dom'],
  ['src/attic/box.ts', '@/lib/lists'],
])('%s may not import %s', (file, specifier) => {
  expect(findFault(file, specifier)).toBeDefined()
})
