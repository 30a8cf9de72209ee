/*
 * Builds an address map from rows of a device kind and an address, and writes it to a file. The
 * form starts without rows and is not filled from a file. Saving passes its values through the
 * number check, which either marks the fields at fault or lets the file be written.
 */
import { useTranslation } from 'react-i18next'
import { Button } from '@/design/foundation/buttons/Button'
import { type AddressMap, MappedDeviceKind, writeAddressMapFile } from '../description/addressMap'
import { optionsOf } from '../description/enumerations'
import { findWrongNumbers } from '../description/wrongNumbers'
import { AddressField, SelectField } from '../fields/BoundFields'
import { EditorFrame } from '../fields/EditorFrame'
import { FieldLine, SectionHeading } from '../fields/layout'
import { RowList, type RowProps } from '../fields/RowList'
import { useEditor } from '../fields/useEditor'

const DEVICE_KINDS = optionsOf(MappedDeviceKind)

export function DeviceMappingPage() {
  const { t } = useTranslation()
  const editor = useEditor<AddressMap>({ mapping: [] })

  function save(map: AddressMap) {
    // A single wrong number keeps the whole map from being written. Its name, such as
    // "mapping[0].address", leads the editor to the field.
    const errors = findWrongNumbers({ ...map }).map((name) => ({ name, message: t('t5250') }))
    if (errors.length > 0) return editor.showErrors(errors)
    writeAddressMapFile(map)
    editor.noteSaved()
  }

  const footer = (
    <Button variant="primary" width={150} onClick={() => editor.submit(save)}>
      {t('t266')}
    </Button>
  )
  return (
    <EditorFrame {...{ editor, footer }}>
      <SectionHeading>{t('t3102')}</SectionHeading>
      <RowList name="mapping" Row={AddressMapFields} rowLabel={t('t932')} newRow={{ address: 0 }} />
    </EditorFrame>
  )
}

/**
 * The width limit keeps the two fields, which share the line about two to one, from stretching
 * across a wide page.
 */
function AddressMapFields({ path }: RowProps) {
  const { t } = useTranslation()
  return (
    <FieldLine maxWidth={600}>
      <SelectField name={`${path}.device`} label={t('t932')} options={DEVICE_KINDS} span={1.4} />
      <AddressField name={`${path}.address`} label={t('t57')} min={1} max={200} span={0.7} />
    </FieldLine>
  )
}
