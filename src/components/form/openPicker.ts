/** Opens the picker when a date field is clicked. Phones open it without this. */
export function openPicker({ currentTarget }: MouseEvent) {
  try {
    ;(currentTarget as HTMLInputElement).showPicker()
  } catch {
    // Without a picker, the date can be typed.
  }
}
