import type { Plugin } from 'vite'

const LIBRARY = /@maxgraph[\\/]core[\\/]/
const CALL = 'eval(expression)'

/**
 * The diagram library can run a style's value as code, which we never allow. Its one `eval` would
 * still keep the minifier from shortening any name of its chunk.
 */
export function withoutEval(): Plugin {
  let isFound = false
  return {
    name: 'without-eval',
    apply: 'build',
    transform: {
      filter: { id: LIBRARY, code: CALL },
      handler(code) {
        isFound = true
        return { code: code.replace(CALL, 'undefined'), map: null }
      },
    },
    // An update of the library may write it otherwise.
    buildEnd() {
      const hasLibrary = [...this.getModuleIds()].some((id) => LIBRARY.test(id))
      if (hasLibrary && !isFound) this.error(`${CALL} is no longer in the diagram library`)
    },
  }
}
