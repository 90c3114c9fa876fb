import { urlSettings } from '@/common/api/url-settings'

/** Who makes and runs the app, as its pages introduce them. */
export const operator = {
  name: '澄翊教育',
  website: 'www.chengyi.example',
  telephone: '400-000-0000',
  advisers: ['chengyi-xiaocheng', 'chengyi-xiaoyi'],
  address: '青岚市镜湖区书院路 18 号澄翊教育大楼',
}

export const pictureOf = (name: string) => `${urlSettings.iconUrl}/about_us/${name}.png`
