/*
 * Gives the form components small working examples, which the tests render as well. Each example
 * keeps its own state and prints the outcome where there is one, so that a submit can be seen
 * without a server.
 */
import { useRef, useState } from 'react'
import { FormProvider, useForm } from 'react-hook-form'
import { Button } from '../../foundation/buttons/Button'
import { Box } from './Box'
import { DisplayDataItem } from './DisplayDataItem'
import { FileInput } from './FileInput'
import { FormErrorMessage } from './FormErrors'
import { FormInput } from './FormInput'

/**
 * Resolves after 1.5 seconds, long enough to see the field disabled while the form is being sent.
 */
const slowly = () => new Promise((resolve) => setTimeout(resolve, 1500))

/**
 * `handleSubmit` waits for the promise that `send` returns, so its length decides how long the
 * form counts as submitting. A test can pass one that never resolves.
 */
export function TextField({ send = slowly }) {
  const form = useForm<{ commonName: string }>()
  return (
    <FormProvider {...form}>
      <form className="gallery-column" onSubmit={form.handleSubmit(send)}>
        <FormInput name="commonName" label="Common name" rules={{ required: 'Enter a name' }} />
        <Button type="submit">Generate</Button>
      </form>
    </FormProvider>
  )
}

export function FileField() {
  // There is no provider here, so `FileInput` must be given `control` and `setValue` as props.
  const { control, setValue, handleSubmit, reset } = useForm<{ file: File }>()
  const formRef = useRef<HTMLFormElement>(null)
  // Changes only after validation has passed, so the handler can read `file.name` without checking
  // for a missing file.
  const [sent, setSent] = useState('nothing')
  return (
    <form
      ref={formRef}
      className="gallery-column"
      onSubmit={handleSubmit(({ file }) => setSent(file.name))}
    >
      <FileInput name="file" accept=".pem" {...{ control, setValue, formRef }} />
      <div className="gallery-row">
        <Button type="submit">Upload</Button>
        <Button onClick={() => reset()}>Reset</Button>
        <output>Sent {sent}</output>
      </div>
    </form>
  )
}

export function ErrorMessage() {
  return <FormErrorMessage error message={'The address is out of range.\nThe name is taken.'} />
}

/**
 * The items cover a given value with a tooltip, a value read from `data`, loading, a failed load,
 * and no label. "Model" shows the fallback "-" because the failure outweighs its value.
 */
export function DataItems() {
  return (
    <div style={{ maxWidth: 420 }}>
      <DisplayDataItem label="Store" value="Harbour Street" toolTipMessage="Set on the unit" />
      <DisplayDataItem label="Software" data={{ software: 'G09.000.162' }} dataKey="software" />
      <DisplayDataItem label="Address" isLoading />
      <DisplayDataItem label="Model" value="RZ-HM60" isLoadingFailed />
      <DisplayDataItem value="Without a label" />
    </div>
  )
}

export function FormBox() {
  const [count, setCount] = useState(0)
  return (
    <Box
      styles={{ root: { p: 3, bg: 'white' } }}
      onSubmit={(event) => {
        // Without this the browser would send the form and load the page anew, and the count would
        // start from zero.
        event.preventDefault()
        setCount(count + 1)
      }}
    >
      <Button type="submit" variant="primary">
        Submit
      </Button>{' '}
      <output>Submitted: {count}</output>
    </Box>
  )
}
