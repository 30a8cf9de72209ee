/** Made by scripts/build/catalogue.ts. */
declare module 'virtual:catalogue' {
  /** Every table's name and the address of its script, ascending by name. */
  export const tableFiles: [name: string, file: string][]
}
