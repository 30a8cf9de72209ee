import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Select } from '@/design/components/select/Select'
import { usePersistentSet } from '@/runtime/hooks/usePersistentValue'
import { toUnitAddress } from '@/unit/session/address'

interface AddressSelectProps {
  /** Host and optional port; "" while there is none. */
  address: string
  disabled: boolean
  onChoose(address: string): void
}

/** Offers every address that was ever entered here, and takes a new one. */
export function AddressSelect({ address, disabled, onChoose }: AddressSelectProps) {
  const { t } = useTranslation()
  const { all: stored, add } = usePersistentSet('xmlBackendIps')
  // Former versions stored an address as it was pasted.
  const all = [...new Set(stored.map(toUnitAddress))].filter(Boolean)
  const [typedText, setTypedText] = useState('')
  const typed = toUnitAddress(typedText)

  useEffect(() => {
    if (address) add(address)
  }, [address, add])

  function takeTyped() {
    if (typed) onChoose(typed)
  }

  // Enter takes the first entry: "10.0.0.1" must not become a known "10.0.0.12".
  const options = all.toSorted((a, b) => Number(b === typed) - Number(a === typed)).map(toOption)
  return (
    <Select
      name="ip"
      testId="login-ip-selectInputCreatable"
      label={t('t677')}
      searchable
      disabled={disabled}
      options={options}
      value={address ? toOption(address) : null}
      filterOption={({ value, label }) =>
        value === typedText || label.toLowerCase().includes(typed.toLowerCase())
      }
      createOptionPosition="first"
      isValidNewOption={() => typed !== '' && !all.includes(typed)}
      formatCreateLabel={() => t('t4012', { address: typed })}
      noOptionsMessage={() => t('t4013')}
      // On touch screens the kit would leave the field after a choice, and so take the typed text.
      blurInputOnSelect={false}
      // The kit's Tab would keep the focus here, and the user name would be typed as an address.
      tabSelectsValue={false}
      onInputChange={setTypedText}
      onChange={(option) => option && onChoose(option.value)}
      onCreateOption={takeTyped}
      onBlur={takeTyped}
    />
  )
}

function toOption(address: string) {
  return { label: address, value: address }
}
