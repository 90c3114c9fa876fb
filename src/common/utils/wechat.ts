import { missingForWechat } from '@/platform/wechat'

/** Why WeChat can't be used: the setting that this build lacks, or else what is given. */
export function whyNoWechat(otherwise: string): string {
  const missing = missingForWechat()
  return missing ? `此版本没有设置${missing}，不能使用微信` : otherwise
}
