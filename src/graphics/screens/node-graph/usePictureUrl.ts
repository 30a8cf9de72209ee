import { useEffect, useMemo, useState } from 'react'
import { base64ToBytesInTurns } from '@/lib/base64'
import { pictureOf } from './canvasNodes'

/** In characters. The page stands still while the browser takes in a data address of megabytes. */
const LONGEST_DATA_ADDRESS = 500_000
/** Never an SVG: opened in a tab under an address of this origin, its scripts could read the session. */
const RASTER_PICTURE = /data:(image\/(?:png|jpe?g|bmp))(?:;base64)?,/

/** An address for the picture in a cell's style; for a large one it comes a moment later. */
export function usePictureUrl(style = '') {
  const large = useMemo(() => findLargePicture(style), [style])
  const small = useMemo(() => (large ? undefined : pictureOf(style)), [large, style])
  const [made, setMade] = useState<{ of: typeof large; url: string }>()

  useEffect(() => {
    if (!large) return
    let isWanted = true
    let url = ''
    base64ToBytesInTurns([large.base64]).then(
      (bytes) => {
        if (!isWanted) return
        url = URL.createObjectURL(new Blob([bytes], { type: large.type }))
        setMade({ of: large, url })
      },
      () => console.warn('The picture of the view is damaged'),
    )
    return () => {
      isWanted = false
      URL.revokeObjectURL(url)
    }
  }, [large])

  return large && made?.of === large ? made.url : small
}

function findLargePicture(style: string) {
  const head = style.length > LONGEST_DATA_ADDRESS && RASTER_PICTURE.exec(style)
  if (!head) return undefined
  const start = head.index + head[0].length
  const end = style.indexOf(';', start)
  return { type: head[1], base64: style.slice(start, end < 0 ? undefined : end) }
}
