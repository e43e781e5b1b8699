let context: AudioContext | undefined

/** iOS only starts audio during a tap. Once started, it can play at any time. */
export function unlockChime() {
  if (typeof AudioContext !== 'undefined') void (context ??= new AudioContext()).resume()
}

/** Plays three notes for a merchant who is not looking. Browsers stay silent until the user has touched the page. */
export function playChime() {
  // A phone call may have suspended the audio.
  unlockChime()
  if (context?.state !== 'running') return
  for (const [place, pitch] of [784, 988, 1319].entries()) {
    const start = context.currentTime + place * 0.18
    const tone = new OscillatorNode(context, { frequency: pitch })
    const volume = new GainNode(context, { gain: 0.5 })
    volume.gain.setValueAtTime(0.5, start)
    volume.gain.exponentialRampToValueAtTime(0.001, start + 0.5)
    tone.connect(volume).connect(context.destination)
    tone.start(start)
    tone.stop(start + 0.5)
  }
}
