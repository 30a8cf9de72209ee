// A style is a run of entries, "key=value;". The last ";" may be missing.

/** Of every label that this program writes. What follows changes with the label's look. */
export const POINT_LABEL_START = 'rounded=1;whiteSpace=wrap;html=1;opacity=70;strokeColor='
export const POINT_LABEL_STYLE = `${POINT_LABEL_START}none`
export const BACKGROUND_IMAGE_STYLE_PREFIX =
  'shape=image;selectable=0;connectable=0;editable=0;movable=0;image='
export const SVG_IMAGE_STYLE_PREFIX = 'shape=image;image=data:image/svg+xml,'
/** Icons have it too, so a drawing holds its background before them. */
export const BACKGROUND_IMAGE_MARKER = 'image=data:image/'

export function appendStyle(style: string, entries: string): string {
  return style === '' || style.endsWith(';') ? style + entries : `${style};${entries}`
}

/** A data address as a style holds it: without ";base64" or a parameter, whose ";" ends an entry. */
export function toShortDataUrl(dataUrl: string): string {
  return dataUrl.replace(/^(data:[^;,]*)[^,]*/, '$1')
}
