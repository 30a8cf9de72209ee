import { imageSize } from 'image-size'
import { base64ToBytes } from '@/lib/base64'
import { createUuid } from '@/lib/uuid'
import { NOT_AVAILABLE_TEXT } from '../model/graphNode'
import { createGeometry, type DrawingCell, toAttributes, writeDrawing } from './drawing'
import { POINT_LABEL_STYLE } from './styles'

/** Its further fields, `paramId` among them, become attributes of its label. */
interface PlacedPoint {
  x: number
  y: number
  name?: string | null
}

/** Ties a label to the data point that it shows. */
export interface PointMapping {
  cellId: string
  paramId: string
}

const LAYER_ID = '1'
const LARGE_LABEL = { width: 90, height: 40 }
const SMALL_LABEL = { width: 50, height: 25 }
/** The media type is the same for every picture: browsers go by the data. */
const BACKGROUND_STYLE_START =
  'shape=image;verticalLabelPosition=bottom;labelBackgroundColor=#ffffff;verticalAlign=top;' +
  'aspect=fixed;imageAspect=0;image=data:image/jpeg'

/**
 * A drawing with a label for each point, over a picture that is given as Base64. `cellIds` has the
 * labels' ids in the order of the points. Fails when the picture's size cannot be read.
 */
export async function buildGraphModelXml<Point extends PlacedPoint>(
  { value = [], backgroundImage }: { value?: readonly Point[]; backgroundImage?: string },
  hasLargeLabels = false,
): Promise<{ xml: string; mappings: PointMapping[]; cellIds: string[] }> {
  const labels = value.map((point) => createLabel(point, hasLargeLabels))
  const cells: DrawingCell[] = [
    { attributes: { id: '0' } },
    { attributes: { id: LAYER_ID, parent: '0' } },
    ...(backgroundImage ? [createBackground(backgroundImage)] : []),
    ...labels,
  ]
  return {
    xml: writeDrawing({ cells }),
    mappings: labels.flatMap(({ attributes: { id = '', paramId } }) =>
      paramId ? [{ cellId: id, paramId }] : [],
    ),
    cellIds: labels.map(({ attributes: { id = '' } }) => id),
  }
}

function createLabel({ x, y, name, ...fields }: PlacedPoint, isLarge: boolean): DrawingCell {
  return {
    attributes: {
      style: POINT_LABEL_STYLE,
      vertex: '1',
      parent: LAYER_ID,
      id: createUuid(),
      value: name ?? NOT_AVAILABLE_TEXT,
      ...toAttributes(fields),
    },
    geometry: createGeometry({ x, y, ...(isLarge ? LARGE_LABEL : SMALL_LABEL) }),
  }
}

function createBackground(base64: string): DrawingCell {
  const { width, height } = imageSize(base64ToBytes(base64))
  const style = `${BACKGROUND_STYLE_START},${base64};imageBackground=#ffffff;`
  return {
    attributes: { id: createUuid(), style, vertex: '1', parent: LAYER_ID },
    geometry: createGeometry({ x: 0, y: 0, width, height }),
  }
}
