/*
 * Keeps the typed text in state and filters three fixed names by it, ignoring case: "pack" leaves
 * two, and an empty field leaves all three.
 */
import { useState } from 'react'
import { TreeViewSearchInput } from './TreeViewSearchInput'

export function Filter() {
  const [text, setText] = useState('')
  const names = ['Pack A', 'Pack B', 'Condenser'].filter((name) =>
    name.toLowerCase().includes(text.toLowerCase()),
  )
  return (
    <div className="gallery-column">
      <TreeViewSearchInput
        name="treeFilter"
        label="Search"
        value={text}
        onChange={(event) => setText(event.target.value)}
      />
      <output>{names.join(', ')}</output>
    </div>
  )
}
