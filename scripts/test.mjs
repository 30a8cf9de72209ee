import { spawnSync } from 'node:child_process'

const STEPS = {
  linter: 'biome ci --error-on-warnings',
  types: 'tsc',
  logic: 'vitest run --project logic',
  screens: 'vitest run --project screens',
  // A flow keeps a browser and a simulated site busy at once.
  flows: 'vitest run --project flows --maxWorkers=60%',
}

for (const [name, command] of Object.entries(STEPS)) {
  console.log(`\n=== ${name}: ${command}`)
  const start = Date.now()
  if (spawnSync(command, { shell: true, stdio: 'inherit' }).status !== 0) {
    console.error(`\nThe step "${name}" failed. Run it alone with: npx ${command}`)
    process.exit(1)
  }
  console.log(`=== ${name} passed in ${Math.round((Date.now() - start) / 1000)} s`)
}
