import { capture, captureFailure, release } from './capture'
import { systemChooser } from './foreground'
import { toast } from './overlay'

/** The text of a bar code, QR code, Data Matrix or PDF417; nothing when the user closes the scanner. */
export async function scanCode(): Promise<string | undefined> {
  try {
    // Without a camera the scanner would stay black and never answer.
    release(await capture({ video: true }))
    const { CapacitorBarcodeScanner, CapacitorBarcodeScannerTypeHint: kinds } =
      await import('@capacitor/barcode-scanner')
    const { ScanResult } = await systemChooser(CapacitorBarcodeScanner.scanBarcode({ hint: kinds.ALL }))
    return ScanResult || undefined
  } catch (error) {
    if (!/cancel/i.test(String(error))) toast(`无法扫码，${captureFailure(error)}`)
    return undefined
  }
}
