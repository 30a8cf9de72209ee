/*
 * Shows two colour fields whose reported choices become the text colour and the background of a
 * sample. Each choice also returns to its field as `defaultValue`, the way an owner would hold it.
 */
import { useState } from 'react'
import { ColorPickerField } from './ColorPickerField'

export function FontAndBackground() {
  const [color, setColor] = useState('#ffffff')
  const [background, setBackground] = useState('#1f61a3')
  return (
    <div className="gallery-row">
      <ColorPickerField name="font" label="Font" defaultValue={color} onChange={setColor} />
      <ColorPickerField
        name="background"
        label="Background colour"
        defaultValue={background}
        onChange={setBackground}
      />
      <output style={{ color, background, padding: 12 }}>Cold room 2</output>
    </div>
  )
}
