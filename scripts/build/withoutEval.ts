import type { Plugin } from 'vite'

/**
 * The diagram library can run a style's value as code, which we never allow. Its one `eval` would
 * still keep the minifier from shortening any name of its chunk.
 */
export function withoutEval(): Plugin {
  return {
    name: 'without-eval',
    transform: {
      filter: { id: /@maxgraph[\\/]core[\\/].*[\\/]internal[\\/]utils\.js$/ },
      handler: (code) => ({ code: code.replace('eval(expression)', 'undefined'), map: null }),
    },
  }
}
