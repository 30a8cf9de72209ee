import { html, svg } from 'property-information'
import type { Plugin } from 'vite'

const ID = 'virtual:attribute-names'

/** The names alone, in lower case: the package's whole tables weigh twice as much before login. */
export function attributeNames(): Plugin {
  // The reader knows handlers and ARIA names by their beginnings.
  const htmlNames = Object.keys(html.normal).filter((name) => !/^(on|aria)/.test(name))
  const svgNames = Object.keys(svg.normal).filter(
    (name) => !/^(on|aria)/.test(name) && !htmlNames.includes(name),
  )
  return {
    name: 'attribute-names',
    resolveId: { filter: { id: new RegExp(`^${ID}$`) }, handler: () => `\0${ID}` },
    load: {
      filter: { id: new RegExp(`^\0${ID}$`) },
      handler: () =>
        `export const htmlNames = ${JSON.stringify(htmlNames)}
         export const svgNames = ${JSON.stringify(svgNames)}`,
    },
  }
}
