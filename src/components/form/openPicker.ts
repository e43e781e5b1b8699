/** For a date field's click: on a phone the tap opens the wheels by itself. */
export function openPicker({ currentTarget }: MouseEvent) {
  try {
    ;(currentTarget as HTMLInputElement).showPicker()
  } catch {
    // The field can be typed into as well.
  }
}
