/*
 * Offers to copy or delete one row of a layout table. Delete calls the parent at once, without a
 * question here, while Copy opens a dialog that asks for a count and hands it on with OK. The only
 * state here is whether that dialog is open and which count is chosen; the rows and the copying
 * belong to the parent.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Dropdown } from '@/design/components/dropdown/Dropdown'
import { ICON } from '@/design/foundation/icons/glyphs'
import { Modal } from '@/design/foundation/modal/Modal'
import { SelectInput } from '@/design/foundation/select/SelectInput'
import { FieldLabel } from '@/design/foundation/text/FieldLabel'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { getInstallationVersion } from '@/unit/wire/metadata'
import { stripXmlCgi } from '@/unit/wire/urls'

interface LayoutRowMenuProps {
  /**
   * Gets a count from 1 up to the limit of the dialog, which is 100 or 160.
   */
  handleOnCopyOk: (count: number) => void
  handleDeleteSelectedRow: () => void
  isCircuitScreen?: boolean
}

export function LayoutRowMenu(props: LayoutRowMenuProps) {
  const { handleOnCopyOk, handleDeleteSelectedRow, isCircuitScreen = false } = props
  const { t } = useTranslation()
  const { url } = useXmlUrl()
  const [isCopying, setIsCopying] = useState(false)
  // Only the first part of the version counts: "4.1.2" gives 4 and so 160 copies, "3.9" gives 3
  // and so 100. A part that is no number becomes NaN, which is not above 3, so the lower limit
  // holds.
  const takesMore = isCircuitScreen && Number(getInstallationVersion(stripXmlCgi(url))[0]) > 3
  // The test ids also serve as React keys, so they have to differ.
  const entries = [
    { text: t('t486'), testId: 'dropdownMenuItem-copy', act: () => setIsCopying(true) },
    { text: t('t2215'), testId: 'dropdownMenuItem-delete', act: handleDeleteSelectedRow },
  ]
  return (
    <>
      <Dropdown
        iconOnly
        label={t('t2218')}
        icon={{ glyph: ICON.DOTS_HORIZONTAL }}
        placement="bottom-end"
        buttonProps={{ variant: 'tertiary', small: true }}
        testIds={{
          button: 'dropdownMenu-button',
          contentContainer: 'dropDownMenu-contentContainer',
        }}
        styles={{ menu: { width: 110 } }}
        renderList={({ closeDropdown }) =>
          entries.map(({ text, testId, act }) => (
            <Dropdown.Item
              key={testId}
              testId={testId}
              onClick={() => {
                closeDropdown()
                act()
              }}
            >
              {text}
            </Dropdown.Item>
          ))
        }
      />
      {isCopying && (
        <LayoutCopyModal
          max={takesMore ? 160 : 100}
          handleCopyOk={handleOnCopyOk}
          onClose={() => setIsCopying(false)}
        />
      )}
    </>
  )
}

interface LayoutCopyModalProps {
  max: number
  handleCopyOk: (count: number) => void
  onClose: () => void
}

function LayoutCopyModal({ max, handleCopyOk, onClose }: LayoutCopyModalProps) {
  const { t } = useTranslation()
  // The dialog is mounted anew for each copy, so the count starts at 1 again.
  const [count, setCount] = useState(1)
  // The values run from 1 without gaps, so a count of 5 is found at index 4. The `options[count -
  // 1]` below relies on that.
  const options = Array.from({ length: max }, (_, at) => ({ label: `${at + 1}`, value: at + 1 }))

  // `count` belongs to this render, so closing first does not lose it.
  function copy() {
    onClose()
    handleCopyOk(count)
  }

  // The dialog has neither a close button in its header nor a close by clicking beside it, which
  // leaves its two action buttons. A cleared choice is ignored, so `count` stays a number.
  return (
    <Modal
      isOpen
      testId="refrig-copy-modal"
      onClose={onClose}
      shouldCloseOnOverlayClick={false}
      style={{ content: { width: 'min(400px, 100vw)', minHeight: 200 } }}
      header={<Modal.Header title={t('t486')} showCloseButton={false} />}
      actionButtons={[
        {
          children: t('t45'),
          variant: 'secondary',
          testId: 'refrig-copyModal-close-button',
          onClick: onClose,
        },
        {
          children: t('t44'),
          testId: 'refrig-copyModal-ok-button',
          variant: 'primary',
          onClick: copy,
        },
      ]}
    >
      <FieldLabel>{t('t491')}</FieldLabel>
      <SelectInput
        searchable
        label={t('t3361')}
        options={options}
        value={options[count - 1]}
        maxMenuHeight={100}
        styles={{ root: { mt: '8px' } }}
        onChange={(option) => option && setCount(option.value)}
      />
    </Modal>
  )
}
