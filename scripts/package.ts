// Makes release/desktop and release/embedded from the built pages. A web host takes dist/ as it is.
import { projectPath } from './build/bundleScript'
import { packagePages } from './build/packagePages'

for (const variant of ['desktop', 'embedded'] as const) {
  await packagePages(variant, projectPath('dist'), projectPath(`release/${variant}`))
}
