/*
 * Shows a `Box` that counts its submits; preventing the default keeps the browser from loading the
 * page anew and losing the count.
 */
import { useState } from 'react'
import { Button } from '../../foundation/buttons/Button'
import { Box } from './Box'

export function Submitting() {
  const [count, setCount] = useState(0)
  return (
    <Box
      styles={{ root: { p: 3, bg: 'white' } }}
      onSubmit={(event) => {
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
