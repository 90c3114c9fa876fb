const paths = {
  SelUser: 'SelUser',
  SelIntegralRanking: 'SelIntegralRanking',
  CheckSignToday: 'SignIn/CheckSignToday',
  Sign: 'SignIn/Sign',
  SelIntegralDetails: 'Details/SelIntegralDetails',
  SelIntegralRule: 'Rule/SelIntegralRule',
  SelShopClass: 'Shop/Class/SelShopClass',
  SelShopCommodity: 'Shop/Commodity/SelShopCommodity',
  SelOneShopCommodity: 'Shop/Commodity/SelOneShopCommodity',
  SelShopAddress: 'Shop/Address/SelShopAddress',
  AddShopAddress: 'Shop/Address/AddShopAddress',
  DelShopAddress: 'Shop/Address/DelShopAddress',
  DefaultShopAddress: 'Shop/Address/DefaultShopAddress',
  SelShopAddressById: 'Shop/Address/SelShopAddressById',
  UpdateShopAddress: 'Shop/Address/UpdateShopAddress',
  SelShopRedeem: 'Shop/Redeem/SelShopRedeem',
  SelShopRedeemById: 'Shop/Redeem/SelShopRedeemById',
  AddShopRedeem: 'Shop/Redeem/AddShopRedeem',
  Redeemunifiedorder: 'Shop/Redeem/unifiedorder',
  SelNewShopRedeemList: 'Shop/Redeem/SelNewShopRedeemList',
  CompanyRedeem: 'Shop/Redeem/CompanyRedeem',
  notifyWeiXinPay: 'Shop/Redeem/notifyWeiXinPay',
  Selweixinpay: 'Shop/Redeem/Selweixinpay',
}

type IntegralCall = keyof typeof paths

/** The calls about points: teachers and children have the same, each below a root of their own. */
export function integralCalls(root: string): Record<IntegralCall, string> {
  const full = Object.entries(paths).map(([name, path]) => [name, root + path])
  return Object.fromEntries(full) as Record<IntegralCall, string>
}
