import { Hono } from 'hono'

// Sample pages of the product's public web site that the app opens.

const pages: Record<string, [title: string, ...paragraphs: string[]]> = {
  '/delayedAuction.html': [
    '延时竞价规则',
    '竞价结束前五分钟内如有新的出价，结束时间将自动顺延五分钟，直到没有新的出价为止。',
    '顺延期间所有已出价的用户都可以继续出价，价高者得。',
  ],
  '/redPacketUrl.html': [
    '红包使用须知',
    '红包可在付款时抵扣订单金额，每笔订单限用一个。',
    '红包过期作废，不可兑换现金；订单取消后，未过期的红包会退回账户。',
  ],
  '/auctionAgreement.html': [
    '竞价协议',
    '出价即表示愿意以该价格购买，出价后不可撤回。',
    '竞价成功后请在规定时间内付款，逾期未付将扣除保证金。',
  ],
  '/offer_protocol/index.html': ['接报价发布规则', '发布的卡片须为本人所有，照片须为实物拍摄。', '接受报价后请在规定时间内发货。'],
  '/quotationAgreement.html': [
    '报价规则',
    '报价在有效期内对买家有约束力，卖家接受后即成交。',
    '报价被拒绝或过期后，冻结的款项会原路退回。',
  ],
  '/3dModel/index.html': ['3D 卡片', '这里会显示可以旋转的立体卡片。本地环境没有 3D 查看器。'],
}

/** Agreements by URL fragment. */
const agreements: Record<string, [title: string, ...paragraphs: string[]]> = {
  '/privacy': [
    '隐私条款',
    '我们只收集完成交易所需的信息：手机号、收货地址和订单记录。',
    '未经同意，不会向他人提供您的个人信息。您可以随时在设置中注销账号。',
  ],
  '/userAgreement': ['服务协议', '注册账号即表示同意遵守平台规则，并对账号下的交易负责。', '请妥善保管验证码，平台工作人员不会向您索取。'],
  '/transactionAgreement': [
    '交易协议',
    '买卖双方通过平台完成交易，款项在买家确认收货后转给卖家。',
    '如对卡片真伪或品相有异议，请在收货后四十八小时内提出。',
  ],
  '/verified': ['实名认证协议', '为保障交易安全，提现与出售卡片前需要完成实名认证。', '姓名与证件号码只用于核实身份。'],
}

const article = ([title, ...paragraphs]: string[], id = '') =>
  `<article${id && ` id="${id}"`}><h1>${title}</h1>${paragraphs.map((text) => `<p>${text}</p>`).join('')}<footer>本地测试环境的示例内容</footer></article>`

/** Shows the article named by the URL fragment, or else the last one. */
const html = (title: string, body: string) => `<!doctype html>
<html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1"><title>${title}</title><link rel="icon" href="/favicon.svg">
<style>
body { margin: 0; padding: 24px 20px; font: 16px/1.8 system-ui, sans-serif; color: #222; background: #fff }
h1 { font-size: 22px; line-height: 1.4 } footer { margin-top: 32px; font-size: 13px; color: #767676 }
article:not(:target, :last-of-type), :target ~ article { display: none }
</style>${body}</html>`

/**
 * A page with one button, which sends a POST request to the page's own URL; the simulated payment apps send the same
 * request. Afterwards the page opens the URL in the parameter `back`, if present.
 */
const actionPage = (
  title: string,
  text: string,
  button: string,
  done: string,
) => `<article id="done"><h1>${done}</h1><p>请点左上角返回 Tessaro。</p></article>
<article id="do"><h1>${title}</h1><p>${text}</p>
<button onclick="fetch(location.href, { method: 'POST' }).then(() => (location.href = new URLSearchParams(location.search).get('back') || '#done'))">${button}</button></article>
<style>button { width: 100%; margin-top: 24px; padding: 14px; font: inherit; color: #fff; background: #06797a; border: 0; border-radius: 24px }</style>`

const cashier = actionPage('银行卡支付', '本地环境的收银台，不会扣款。不付款时，直接返回即可。', '确认付款', '付款成功')
const contract = actionPage('电子合同', '本地环境的示例合同，不具法律效力。', '签署', '签署成功')

export function createSite() {
  const site = new Hono()
  for (const [path, page] of Object.entries(pages)) site.get(path, (c) => c.html(html(page[0], article(page))))
  site.get('/static/index.html', (c) =>
    c.html(
      html(
        '协议',
        Object.entries(agreements)
          .map(([id, page]) => article(page, id))
          .reverse()
          .join(''),
      ),
    ),
  )
  // The real page opens the app.
  site.get('/auctionShare.html', (c) => c.redirect(`/#/pages/auction/index?auctionItemId=${Number(c.req.query('auctionItemId'))}`))
  site.get('/sandbox/pay', (c) => c.html(html('收银台', cashier)))
  site.get('/sandbox/sign', (c) => c.html(html('电子签', contract)))
  site.get('/ca/:link', (c) => c.html(html('添加客服', article(['添加客服', '在手机上，这里会打开企业微信并添加客服。']))))
  return site
}
