/*
 * Builds the side panel for drawing, with one section for the background picture and one for the
 * shapes and their fill colour. Both act straight on the canvas that they are given and keep no
 * copy of the drawing. A chosen file goes from the form to an effect, is read together with its
 * size, and is then set as the background. Which sections are open is held by the viewer's context
 * and not here.
 */
import { useCallback, useEffect, useEffectEvent } from 'react'
import { useForm, useWatch } from 'react-hook-form'
import { useTranslation } from 'react-i18next'
import { Accordion } from '@/design/components/accordion/Accordion'
import { AccordionSection } from '@/design/components/accordion/AccordionSection'
import { FileInput } from '@/design/components/forms/FileInput'
import { Button } from '@/design/foundation/buttons/Button'
import { SelectInput } from '@/design/foundation/select/SelectInput'
import { Div, P } from '@/design/foundation/styling/primitives'
import { useNotices } from '@/runtime/hooks/useNotices'
import { toShortDataUrl } from '@/unit/graphics/drawing/styles'
import type { GraphCanvas } from '../../core/canvas/GraphCanvas'
import { readImageWithSize } from '../../core/files/backgroundFile'
import { useGraphicViewer } from '../../core/viewer/GraphicViewerProvider'
import { ColorPickerInput } from '../editing/ColorPickerInput'
import { SidePanel } from '../editing/SidePanel'

type OnCanvas = { graph: GraphCanvas }

export function DrawPanel({ graph }: OnCanvas) {
  const { t } = useTranslation()
  const { setPanelOpen, panelOpenItems, setPanelOpenItems } = useGraphicViewer()
  return (
    <SidePanel title={t('t4950')} testId="draw-panel" onClose={() => setPanelOpen(false)}>
      <Div flex={1} overflow="auto">
        <Accordion openNames={panelOpenItems} onChange={setPanelOpenItems}>
          <AccordionSection name={t('t3650')}>
            <BackgroundSection graph={graph} />
          </AccordionSection>
          <AccordionSection name={t('t4951')}>
            <BasicShapesSection graph={graph} />
          </AccordionSection>
        </Accordion>
      </Div>
    </SidePanel>
  )
}

function BackgroundSection({ graph }: OnCanvas) {
  const { t } = useTranslation()
  const { showError } = useNotices()
  // The empty string stands for no file, so the effect and the button can both test the field for
  // truth, and a reset returns to it.
  const { control, reset } = useForm<{ file: File | '' }>({ defaultValues: { file: '' } })
  const file = useWatch({ control, name: 'file' })

  // As an effect event it sees the current graph although the effect depends on the file alone. A
  // new canvas therefore does not set the same picture a second time.
  const setBackground = useEffectEvent(async (chosen: File) => {
    // A failed read becomes undefined, so the check below covers it and the call, which is not
    // awaited, leaves no unhandled rejection.
    const picture = await readImageWithSize(chosen).catch(() => undefined)
    if (!picture) {
      // Clearing the field runs the effect once more, this time with the empty string, which it
      // skips.
      reset()
      return showError('t4721', { title: 't17' })
    }
    const { base64, width, height } = picture
    graph.setBackgroundImage(toShortDataUrl(base64), width, height).applyGraph()
  })
  useEffect(() => {
    if (file) void setBackground(file)
  }, [file])

  return (
    <>
      <P mt={0}>{t('t3060')}</P>
      <FileInput name="file" accept=".png,.jpg,.jpeg" control={control} rules={{}} />
      <Button
        block
        textCenter
        variant="secondary"
        mt="12px"
        disabled={!file}
        onClick={() => reset()}
      >
        {t('t4953')}
      </Button>
    </>
  )
}

function BasicShapesSection({ graph }: OnCanvas) {
  const { t } = useTranslation()
  // React calls this ref with the element on mounting and with null on unmounting, and null is
  // skipped. Without the memo the function would be new at each render, and React would call it
  // again, filling the same element with shapes anew.
  const showShapes = useCallback(
    (element: HTMLDivElement | null) => void (element && graph.sidebar(element)),
    [graph],
  )
  // The select has this one option, which is also its value: it says what the colour applies to
  // and leaves nothing else to choose.
  const fill = { label: t('t4952'), value: 'shapefill' }
  return (
    <>
      <Div elRef={showShapes} mb="16px" />
      <Div display="flex" alignItems="center">
        <ColorPickerInput
          name={fill.label}
          defaultValue="#FFFFFF"
          onChange={(color) => graph.setFillColor(color)}
        />
        <Div flex={1} ml="16px">
          <SelectInput
            name="mapShapeBy"
            aria-label={fill.label}
            options={[fill]}
            value={fill}
            searchable={false}
          />
        </Div>
      </Div>
    </>
  )
}
