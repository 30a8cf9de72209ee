import { useState } from 'react'
import { FormProvider, useController, useForm } from 'react-hook-form'
import { FormFieldError } from '@/design/components/forms/FormErrors'
import { FormInput } from '@/design/components/forms/FormInput'
import { Alert } from '@/design/foundation/feedback/Alert'
import { SelectInput } from '@/design/foundation/select/SelectInput'
import { Div } from '@/design/foundation/styling/primitives'
import { useTheme } from '@/design/foundation/theme/ThemeProvider'
import { useAuth } from '@/runtime/session/AuthProvider'
import { useUserCommand } from '@/runtime/session/useUserCommand'
import { useXmlUrl } from '@/runtime/session/useXmlUrl'
import { generateCsrFile } from '@/unit/certificates/certificates'
import { COUNTRY_LIST, type CsrFields, findCsrFaults } from '@/unit/certificates/csrRules'
import { useActionButton } from './browserCertificateTabs'

const EMPTY: CsrFields = { country: '', domain: '', ip: '', company: '' }
const GENERATED = 'CSR file was successfully generated.'
const FAILED = 'An error occurred during generation'

export function CertificateGenerateForm() {
  const { user } = useAuth()
  const { url } = useXmlUrl()
  const form = useForm({ defaultValues: EMPTY })
  const [isGenerated, setGenerated] = useState(false)
  const { run, isRunning, error } = useUserCommand(
    ({ company, domain, country, ip }: CsrFields) => {
      setGenerated(false)
      return generateCsrFile(company, domain, country, ip, user, url)
    },
    { onSuccess: () => setGenerated(true), failureNotice: false, noticeAfterLeaving: FAILED },
  )
  const submit = form.handleSubmit((fields) => run(fields))
  useActionButton(isRunning ? 'Generating...' : 'Generate', isRunning, submit)

  return (
    <FormProvider {...form}>
      <form data-testid="browser-certificate-generate-form" noValidate onSubmit={submit}>
        {Boolean(error) && <Alert type="error" testId="error-Alert" closable message={FAILED} />}
        {isGenerated && (
          <Alert type="success" testId="success-Alert" closable message={GENERATED} />
        )}
        <CountrySelect />
        <FormInput name="domain" label="Domain" rules={rulesOf('domain', 'ip')} />
        <FormInput name="ip" label="Ip address" rules={rulesOf('ip', 'domain')} />
        <FormInput name="company" label="Organization" rules={rulesOf('company')} />
        {/* Enter needs one, and the dialog's own stands outside the form. */}
        <button type="submit" hidden />
      </form>
    </FormProvider>
  )
}

function CountrySelect() {
  const { shape, spacing, palette } = useTheme()
  const { field, fieldState, formState } = useController({
    name: 'country',
    rules: rulesOf('country'),
  })
  return (
    <Div height={shape.inputHeight + spacing.md + spacing.sm}>
      <SelectInput
        testId="browser-certificate-country-selectInput"
        name="country"
        label="Country"
        searchable
        options={COUNTRY_LIST}
        value={COUNTRY_LIST.find(({ value }) => value === field.value) ?? null}
        onChange={(option) => field.onChange(option?.value ?? '')}
        elRef={field.ref}
        disabled={formState.isSubmitting}
        aria-invalid={fieldState.invalid}
        styles={fieldState.invalid ? { input: { borderColor: palette.error.main } } : undefined}
      />
      <FormFieldError name="country" errors={formState.errors} />
    </Div>
  )
}

/** A change of the field has `deps` judged anew too. */
function rulesOf(name: keyof CsrFields, deps?: keyof CsrFields) {
  return {
    deps,
    validate: (_: unknown, fields: CsrFields) => findCsrFaults(fields)[name],
  }
}
