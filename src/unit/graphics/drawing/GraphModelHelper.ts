import {
  createGeometry,
  type Drawing,
  findBackgroundCell,
  readDrawing,
  writeDrawing,
} from './drawing'
import { BACKGROUND_IMAGE_STYLE_PREFIX } from './styles'

/** Changes the background of a stored drawing without a canvas. */
export class GraphModelHelper {
  createModelFromXml = readDrawing
  getBackgroundCell = findBackgroundCell
  transformModelIntoXml = writeDrawing

  /** `image` is a short data address. Gives false for a drawing that has no background to replace. */
  setBackgroundImage(
    model: Drawing,
    image: string | null | undefined,
    width: number,
    height: number,
    keepsGeometry = false,
  ): Drawing | false {
    if (!image) return model
    const cell = findBackgroundCell(model)
    if (!cell) return false

    cell.attributes.style = BACKGROUND_IMAGE_STYLE_PREFIX + image
    if (!keepsGeometry) cell.geometry = createGeometry({ x: 0, y: 0, width, height })
    return model
  }
}
