/** Repeats a short video until it is as long as one from a phone. `padding` adds bytes that players ignore. */
import {
  ALL_FORMATS,
  BufferSource,
  BufferTarget,
  EncodedPacketSink,
  EncodedVideoPacketSource,
  Input,
  Mp4OutputFormat,
  Output,
} from 'mediabunny'

export async function createLongVideo(video: Buffer, seconds: number, padding = 0): Promise<Buffer> {
  const input = new Input({ source: new BufferSource(video), formats: ALL_FORMATS })
  const track = (await input.getPrimaryVideoTrack())!
  const length = await input.computeDuration()
  const output = new Output({ format: new Mp4OutputFormat(), target: new BufferTarget() })
  const source = new EncodedVideoPacketSource('avc')
  output.addVideoTrack(source)
  await output.start()
  const decoderConfig = (await track.getDecoderConfig())!
  for (let start = 0; start < seconds; start += length) {
    for await (const packet of new EncodedPacketSink(track).packets())
      await source.add(packet.clone({ timestamp: packet.timestamp + start }), { decoderConfig })
  }
  await output.finalize()
  const filler = Buffer.alloc(padding)
  if (padding) {
    filler.writeUInt32BE(padding)
    filler.write('free', 4)
  }
  return Buffer.concat([Buffer.from(output.target.buffer!), filler])
}
