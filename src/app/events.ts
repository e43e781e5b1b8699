/** The events of the app's bus, each with its payload. */
import type { ShortVideo } from '@/api/shortVideos'
import type { StoreDeliveryAddress } from '@/api/storeFreight'
import type { ChosenCoupon } from '@/components/localShops/checkout/coupon'
import type { FollowChange } from '@/components/localShops/mine/shops/following'
import type { MapPlace } from '@/core/mapService'
import type { Id } from '@/core/reply'
import type { ShopRemark } from '@/core/store'

declare module '@/kit/bus' {
  interface BusEvents {
    /** Whether the device is connected. */
    netWorkStatusChange: boolean
    /** The message server has accepted the connection. */
    wsLinkSuccess: void
    /** The text of a received frame. */
    receiveMsg: string
    /** The text of a chat message to the user's mall store. */
    receiveStoreMsg: string
    changeAccount: void
    /** The goods in the mall's checkout have been paid for. */
    goodsPaid: void

    // Videos and live rooms
    playShortVideo: void
    pauseShortVideo: void
    /** Tells the open video or live room to close its top sheet, as the back key does. */
    hidePopup: void
    aboutMePopIsOpen: void
    aboutMePopIsClose: void
    delVideo: Id
    refreshLiveAboutMeVideoList: void
    likeOperate: Pick<ShortVideo, 'id' | 'userlike'>
    collectOperate: Pick<ShortVideo, 'id' | 'isCollect'>
    /** Videos that the user has unliked, or removed from the collection, while watching. */
    unlikeIds: Id[]
    uncollectIds: Id[]
    /** A frame of a video, as the URL of a picture. */
    res: { frame: string }

    /** Goods added to or removed from a shop window; undefined for the draft of a live stream. */
    addShopcase: Id[] | undefined
    delShopcase: Id[] | undefined

    // The location around which takeout, life services and housing show results
    takeoutIndexLocation: void
    lifeServicesIndexLocation: void
    /** Determine the device's position again. */
    reLocate: void
    addNewAddress: void

    // The address editor has saved an address, and waits until the page below shows it
    addressChoosePopupUpdateAddress: Id
    carAddressChoosePopupUpdateAddress: Id
    updateOrderAddressChoosePopupUpdateAddress: Id
    addressChoosePopupUpdateFinish: void
    /** The address editor has saved an address after the user had left it. */
    addressSavedLate: void

    // Choices made for a checkout; those for a cart name the shop
    changeCoupon: ChosenCoupon
    carChangeCoupon: { selectCouponInfo: ChosenCoupon; shopId: Id }
    carPayNotesChange: ShopRemark
    updateOrderPayNotesChange: ShopRemark
    takeoutReceiveAddressChange: MapPlace

    /** The review to which a follow-up was added. */
    appendCommentSuccessProdCommId: Id
    takeoutShopFollowed: FollowChange
    lifeServicesShopFollowed: FollowChange

    /**
     * A seller has saved goods or a car, which usually have to be reviewed first. Carries the fields that were sent; `prodId` is
     * absent for new goods.
     */
    goodsSaved: { prodId?: Id; shopCategoryIds?: Id; status?: number; prodName?: string; pic?: string }

    // Choices of sellers
    chooseMyAddress: StoreDeliveryAddress
    /** A delivery-fee template. */
    chooseTemplate: { id: Id }

    // Used cars
    /** The city is empty for a region without cities. */
    getProvince: { province: string; city: string }
    /** `series` and `carId` are the name and id of the series. */
    getBrandSeries: { brandName: string; brandId: Id; series: string; carId: Id }
    getStreet: MapPlace
  }
}
