import { useTranslation } from 'react-i18next'
import { Button, type ButtonProps } from '../../foundation/buttons/Button'
import { useSeededState } from '../../foundation/hooks/useSeededState'
import { ICON } from '../../foundation/icons/glyphs'
import { InputAddon } from '../../foundation/inputs/InputAddon'
import { TextInput, type TextInputProps } from '../../foundation/inputs/TextInput'
import { Div } from '../../foundation/styling/primitives'
import { styled } from '../../foundation/styling/styled'

export type PasswordInputProps = TextInputProps & { buttonProps?: ButtonProps }

export function PasswordInput({ type = 'password', buttonProps, ...props }: PasswordInputProps) {
  const { t } = useTranslation()
  const [currentType, setCurrentType] = useSeededState(type)
  const isMasked = currentType === 'password'

  const eye = (
    <InputAddon position="end" size={props.size}>
      <Button
        variant="tertiary"
        small
        shape="circle"
        iconOnly
        role="button"
        aria-label={t('t4007')}
        aria-pressed={isMasked}
        iconProps={{ glyph: isMasked ? ICON.EYE : ICON.EYE_OFF }}
        styles={{ root: { p: 0 } }}
        onClick={() => setCurrentType(isMasked ? 'text' : 'password')}
        {...buttonProps}
      />
    </InputAddon>
  )
  return (
    <WithoutNativeEye>
      {/* A shown password must not go to a spelling service. */}
      <TextInput spellCheck={false} endInputAddon={eye} {...props} type={currentType} />
    </WithoutNativeEye>
  )
}

const WithoutNativeEye = styled(Div)`
  input::-ms-reveal {
    display: none;
  }
`
