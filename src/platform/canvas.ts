/** The canvas as a picture file: PNG when the name ends so, else JPEG. */
export async function canvasFile(canvas: HTMLCanvasElement, name: string, quality = 0.92): Promise<File> {
  const type = /\.png$/i.test(name) ? 'image/png' : 'image/jpeg'
  const blob = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, type, quality))
  if (!blob) throw new Error('图片生成失败')
  return new File([blob], name, { type })
}
