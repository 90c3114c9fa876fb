/**
 * What the phone projects hold beyond what the shell's tool makes. The projects can be thrown away and made
 * anew: whatever is to last belongs here, or into the settings of the build.
 */

/** Each right is asked for when it is needed; iOS then says what for, in these words. */
export const rights = {
  android: [
    'CAMERA',
    'RECORD_AUDIO',
    'MODIFY_AUDIO_SETTINGS',
    'ACCESS_COARSE_LOCATION',
    'ACCESS_FINE_LOCATION',
    // Downloaded editions of the app.
    'REQUEST_INSTALL_PACKAGES',
  ],
  /** Later editions of Android let an app handle its own files without being asked. */
  androidUpTo10: ['READ_EXTERNAL_STORAGE', 'WRITE_EXTERNAL_STORAGE'],
  /** Declared by plugins for what the app doesn't do: notifications at an exact minute, also after a restart. */
  androidUnused: ['SCHEDULE_EXACT_ALARM', 'RECEIVE_BOOT_COMPLETED'],
  ios: {
    NSCameraUsageDescription: '用于拍照、录像、采集人脸照片和扫码',
    NSMicrophoneUsageDescription: '用于录制语音和视频',
    NSPhotoLibraryUsageDescription: '用于从相册选择要发送的图片和视频',
    NSPhotoLibraryAddUsageDescription: '用于把图片和视频保存到相册',
    NSLocationWhenInUseUsageDescription: '用于考勤打卡时确认您所在的位置',
    // Never shown: the store wants it, because the plugin could ask for more than the app does.
    NSLocationAlwaysAndWhenInUseUsageDescription: '用于考勤打卡时确认您所在的位置',
  },
}

/** Which parts of iOS are used, with the store's number for the reason: times of the app's own files, its own settings. */
export const reasons = { FileTimestamp: 'C617.1', UserDefaults: 'CA92.1' }

/** Whether WeChat is there can only be asked by those who say beforehand that they will. */
export const wechat = { android: 'com.tencent.mm', ios: ['weixin', 'weixinULAPI', 'weixinURLParamsAPI'] }

export const ground = '#ffffff'

export interface Edition {
  name: string
  version: string
  /** Stores know an edition by this whole number; each one they get needs a greater one. */
  build: number
  /** Where the school's service is. Anything but https is for trying the app. */
  service: URL
  /** The app as WeChat knows it, and the link by which WeChat leads back to it on iOS. */
  wechatId?: string
  wechatLink?: string
  /** Whoever signs the app for iOS. Push needs it. */
  appleTeam?: string
}

export const isOpen = (service: URL) => service.protocol === 'http:'
