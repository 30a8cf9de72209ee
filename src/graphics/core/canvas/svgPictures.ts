/** A standalone picture, as the base64 text that goes into a cell's style. */
export function svgBase64(width: number, height: number, content: string) {
  const size = `width="${width}" height="${height}" viewBox="0 0 ${width} ${height}"`
  return btoa(`<svg xmlns="http://www.w3.org/2000/svg" ${size}>${content}</svg>`)
}

export function svgAddress(width: number, height: number, content: string) {
  return `data:image/svg+xml;base64,${svgBase64(width, height, content)}`
}
