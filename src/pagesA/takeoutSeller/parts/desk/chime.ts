let context: AudioContext | undefined

/** An iPhone begins sounds only while it is tapped, and may then ring at any time. */
export function allowChime() {
  if (typeof AudioContext !== 'undefined') void (context ??= new AudioContext()).resume()
}

/** Three notes, for somebody who is not looking. A browser stays silent until the person has touched the page. */
export function ringChime() {
  // A call may have ended it.
  allowChime()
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
