/** Made by the build. In lower case, without event handlers and ARIA names. */
declare module 'virtual:attribute-names' {
  export const htmlNames: string[]
  /** Those that HTML does not have as well. */
  export const svgNames: string[]
}
